/** What the metal card costs a year, in dollars. An order tells its own price, which must be the same. */
export const METAL_CARD_PRICE = '199';
