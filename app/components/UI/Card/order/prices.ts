/**
 * The price of the metal card for a year, in dollars. An order contains its own price, which is compared with this
 * one.
 */
export const METAL_CARD_PRICE = '199';
