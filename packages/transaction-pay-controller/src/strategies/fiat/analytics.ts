import type { Hex } from '@nembra/primitives';

const PAYMENT_METHODS: Readonly<Record<string, string>> = {
  'apple-pay': 'apple_pay',
  'bank-transfer': 'bank_transfer',
  'instant-bank-transfer': 'bank_transfer',
  'sepa-bank-transfer': 'bank_transfer',
  crypto: 'crypto',
  'debit-credit-card': 'debit_credit_card',
  'google-pay': 'google_pay',
  'rev-pay': 'rev_pay',
  'revolut-pay': 'rev_pay',
};

/** A common name for a payment method of any provider: "/payments/Apple-Pay" becomes "apple_pay". */
export function normalizeNembraPayPaymentMethod(id: string | undefined): string | undefined {
  if (!id) return undefined;
  const code = (id.split('/').filter(Boolean).at(-1) ?? id).toLowerCase();
  return PAYMENT_METHODS[code.replaceAll('_', '-')] ?? code.replaceAll('-', '_');
}

/** The chain of the bought asset. Undefined if it is not an EVM chain. */
export function getNembraPayFiatChainTarget({
  caipAssetId,
  chainId,
}: {
  caipAssetId?: string;
  chainId?: string;
}): Hex | undefined {
  return toHexChainId(chainId) ?? toHexChainId(caipAssetId?.split('/')[0]);
}

function toHexChainId(value: string | undefined): Hex | undefined {
  if (!value) return undefined;
  if (/^0x[\da-f]+$/i.test(value)) return value.toLowerCase() as Hex;
  const digits = /^(?:eip155:)?(\d{1,16})$/.exec(value)?.[1];
  return digits === undefined ? undefined : `0x${BigInt(digits).toString(16)}`;
}
