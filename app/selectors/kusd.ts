import { buildEvmCaip19AssetId, EthScope, type Hex, isSameHex } from '@nembra/primitives';
import { TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { createSelector } from 'reselect';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import type { RootState } from '~/store/types';
import { isKusdToken } from '~/util/assets';
import { isTokenAllowed, type WildcardTokenList } from '~/util/wildcardTokens';
import { selectSelectedInternalAccountByScope } from './accountTreeController';
import { selectAssetsBySelectedAccountGroup } from './assets/assetList';
import { selectVouchedAssetIds } from './assets/vouchedAssets';
import { keepEqualResult } from './createDeepEqualSelector';
import { selectConversionRateBySymbol } from './currencyRateController';
import { selectKusdConvertibleTokenList } from './featureFlagController/kusd';
import { selectKusdConversionBlockedCountries } from './featureFlagController/money';
import { isDetectedCountryAllowed } from './geolocationController';
import { selectEvmNetworkConfigurationsByChainId } from './networkController';
import { type PayToken, selectPayTokens } from './payTokens';
import { selectTransactions } from './transactionController';

export type KusdHolding = {
  chainId: Hex;
  address: Hex;
  /** In whole tokens. */
  balance: string;
  /** In the user's currency. */
  fiat: number;
};

/** The selected account's kUSD balances, largest first. */
export const selectKusdHoldings = createSelector(
  [selectAssetsBySelectedAccountGroup, (state: RootState) => selectConversionRateBySymbol(state, 'usd')],
  (assetsByChain, dollarRate): KusdHolding[] =>
    Object.keys(KUSD_TOKEN_ADDRESS_BY_CHAIN)
      .flatMap((chainId) => assetsByChain[chainId] ?? [])
      .flatMap(({ address, balance, chainId, fiat }) =>
        address && isKusdToken(address) && Number(balance) > 0
          ? [{ address, chainId: chainId as Hex, balance, fiat: fiat?.balance ?? Number(balance) * dollarRate }]
          : [],
      )
      .sort((left, right) => right.fiat - left.fiat),
);

export const selectSelectedEvmAddress = (state: RootState): string | undefined =>
  selectSelectedInternalAccountByScope(state)(EthScope.Eoa)?.address;

type Token = Pick<PayToken, 'address' | 'chainId' | 'symbol'>;

/** Whether a token can be converted to kUSD, which must exist on the same chain. */
export const isKusdConvertible = ({ address, chainId, symbol }: Token, list: WildcardTokenList): boolean =>
  Object.hasOwn(KUSD_TOKEN_ADDRESS_BY_CHAIN, chainId) &&
  !isKusdToken(address) &&
  Object.keys(list).length > 0 &&
  isTokenAllowed(symbol, list, undefined, chainId);

/**
 * The selected account's tokens that can be converted to kUSD, most valuable first. Unverified tokens that only use the
 * name "USDC" are excluded.
 */
export const selectKusdConvertibleTokens = createSelector(
  [
    (state: RootState) => selectPayTokens(state, selectSelectedEvmAddress(state)),
    selectKusdConvertibleTokenList,
    selectVouchedAssetIds,
  ],
  (tokens, list, vouched): PayToken[] =>
    tokens.filter((token) => {
      const { address, balanceUsd, chainId, isNative } = token;
      const isVouchedFor = isNative || vouched.has(buildEvmCaip19AssetId(address, chainId));
      return Boolean(balanceUsd) && isVouchedFor && isKusdConvertible(token, list);
    }),
);

export const selectIsKusdConversionGeoEligible = (state: RootState): boolean =>
  isDetectedCountryAllowed(state, selectKusdConversionBlockedCountries(state));

const UNDER_WAY: readonly TransactionStatus[] = [
  TransactionStatus.signed,
  TransactionStatus.submitted,
  TransactionStatus.confirmed,
];

/** The chains on which the selected account receives or has received kUSD. */
export const selectKusdTokenRegistrationChainIds = keepEqualResult(
  createSelector(
    [selectTransactions, selectSelectedEvmAddress, selectEvmNetworkConfigurationsByChainId],
    (transactions, address, networks): Hex[] => {
      const chainIds = transactions.flatMap(({ chainId, status, txParams, type }) =>
        type === TransactionType.kusdConversion && UNDER_WAY.includes(status) && isSameHex(txParams.from, address)
          ? [chainId]
          : [],
      );
      return [...new Set(chainIds)].filter((chainId) => networks[chainId]);
    },
  ),
);
