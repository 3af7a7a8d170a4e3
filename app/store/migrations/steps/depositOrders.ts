/*
 * Two fixed tables turn the short texts of deposit orders into the currency and payment method
 * records of the ramps order type. Matching is exact: 'ETH' finds a record, while 'eth' gives
 * undefined.
 */
import type { RampsOrder } from '@nembra/ramps-controller';

/** The currency records, by the texts that older deposit orders had in their place. */
export const DEPOSIT_CRYPTO_CURRENCIES: Readonly<Record<string, RampsOrder['cryptoCurrency']>> = {
  ETH: { assetId: 'eip155:1/slip44:60', symbol: 'ETH', name: 'Ethereum', decimals: 18 },
  USDC: {
    assetId: 'eip155:1/erc20:0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48',
    symbol: 'USDC',
    name: 'USD Coin',
    decimals: 6,
  },
  USDT: {
    assetId: 'eip155:1/erc20:0xdac17f958d2ee523a2206206994597c13d831ec7',
    symbol: 'USDT',
    name: 'Tether USD',
    decimals: 6,
  },
};

/**
 * Each key repeats the `id` of its record, so the two must be changed together; `name` can differ,
 * as for 'gbp_bank_transfer'.
 */
export const DEPOSIT_PAYMENT_METHODS: Readonly<Record<string, RampsOrder['paymentMethod']>> = {
  credit_debit_card: { id: 'credit_debit_card', name: 'Debit or credit card' },
  bank_transfer: { id: 'bank_transfer', name: 'Bank transfer' },
  sepa_bank_transfer: { id: 'sepa_bank_transfer', name: 'SEPA bank transfer' },
  gbp_bank_transfer: { id: 'gbp_bank_transfer', name: 'Faster Payments' },
  apple_pay: { id: 'apple_pay', name: 'Apple Pay' },
  google_pay: { id: 'google_pay', name: 'Google Pay' },
};
