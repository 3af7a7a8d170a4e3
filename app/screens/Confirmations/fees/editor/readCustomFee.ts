import { GWEI_DECIMALS, type Hex, LEAST_GAS, toHex, toTokenMinimalUnit } from '@nembra/primitives';
import type { TextKey } from '~/locales/i18n';

export type FeeField = 'gas' | 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas';
export type ByField<Value> = Partial<Record<FeeField, Value>>;

const GAS_LIMIT = /^\d{1,9}$/;
const GWEI_AMOUNT = /^(\d{1,12}(\.\d{0,9})?|\.\d{1,9})$/;

/** Parses the typed fee: prices in gwei, the limit in gas. Each field gets either a value or an error. */
export function readCustomFee(typed: ByField<string>): { values: ByField<Hex>; errors: ByField<TextKey> } {
  const values: ByField<Hex> = {};
  const errors: ByField<TextKey> = {};
  for (const [field, text] of Object.entries(typed) as [FeeField, string][]) {
    const read = field === 'gas' ? readGas(text.trim()) : readPrice(field, text.trim().replace(',', '.'));
    if (typeof read === 'bigint') values[field] = toHex(read);
    else errors[field] = read;
  }
  const { maxFeePerGas, maxPriorityFeePerGas } = values;
  if (maxFeePerGas && maxPriorityFeePerGas && BigInt(maxPriorityFeePerGas) > BigInt(maxFeePerGas)) {
    delete values.maxPriorityFeePerGas;
    errors.maxPriorityFeePerGas = 'confirm.fee.error.tip_above_max';
  }
  return { values, errors };
}

function readGas(text: string): bigint | TextKey {
  return GAS_LIMIT.test(text) && BigInt(text) >= LEAST_GAS ? BigInt(text) : 'confirm.fee.error.gas_limit';
}

function readPrice(field: FeeField, text: string): bigint | TextKey {
  if (!GWEI_AMOUNT.test(text)) return 'confirm.fee.error.not_a_number';
  const wei = toTokenMinimalUnit(`0${text}`.replace(/\.$/, ''), GWEI_DECIMALS);
  return wei === 0n && field !== 'maxPriorityFeePerGas' ? 'confirm.fee.error.zero' : wei;
}
