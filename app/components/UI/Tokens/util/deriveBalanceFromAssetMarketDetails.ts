import { addCurrencySymbol, fromTokenMinimalUnit, safeToChecksumAddress } from '@nembra/primitives';
import { TOKEN_BALANCE_LOADING, TOKEN_RATE_UNDEFINED } from '~/constants/assets';
import { formatAssetAmount, type TokenI } from '~/util/assets';

const SMALLEST_FIAT = 0.01;

type Row = Omit<TokenI, 'balance' | 'name'> & { balance?: string };

type DerivedBalance = {
  balanceFiat?: string;
  balanceValueFormatted: string;
  /** Both are set only when the value could be calculated. */
  balance?: string;
  balanceFiatCalculation?: number;
};

/** Formats a token's amount and value. Rates are in the chain's native coin, balances in smallest units. */
export function deriveBalanceFromAssetMarketDetails(
  asset: Row,
  exchangeRates: Record<string, { price: number }> | undefined,
  tokenBalances: Record<string, string>,
  conversionRate: number | undefined,
  currentCurrency: string,
): DerivedBalance {
  const { isETH, isNative } = asset;
  const key = safeToChecksumAddress(asset.address) ?? '';
  const stored = tokenBalances[key];
  const exact = asset.balanceUnformatted ?? (stored && fromTokenMinimalUnit(BigInt(stored), asset.decimals));
  const balance = asset.balance || (exact ? formatAssetAmount(exact, asset.chainId ?? '') : '');
  if (!balance && !isETH) return { balanceFiat: TOKEN_BALANCE_LOADING, balanceValueFormatted: TOKEN_BALANCE_LOADING };

  const balanceValueFormatted = `${balance} ${(isNative && asset.ticker) || asset.symbol}`;
  const price = exchangeRates?.[key]?.price;
  if (!conversionRate || price === undefined) {
    const hasOwnValue = isETH || (isNative && conversionRate);
    return { balanceFiat: hasOwnValue ? asset.balanceFiat : TOKEN_RATE_UNDEFINED, balanceValueFormatted };
  }

  // Do not parse the value from its formatted text: "1.234,56 €" would read as about one euro.
  const value = Number(exact ?? balance) * price * conversionRate;
  if (Number.isNaN(value)) return { balanceFiat: asset.balanceFiat ?? TOKEN_RATE_UNDEFINED, balanceValueFormatted };
  const balanceFiat =
    value >= SMALLEST_FIAT || value === 0
      ? addCurrencySymbol(value.toFixed(2), currentCurrency)
      : `< ${addCurrencySymbol(SMALLEST_FIAT, currentCurrency)}`;
  return { balanceFiat, balanceValueFormatted, balance, balanceFiatCalculation: value };
}
