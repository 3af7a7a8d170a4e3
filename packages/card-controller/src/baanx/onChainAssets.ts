/*
 * Builds the card's home data from chain data, without the issuer's account service. The flag
 * supplies the tokens and contracts, a scan supplies balances and allowances, and approval logs
 * settle which asset is primary. Failures are reported and cost detail in steps: without the logs
 * the first enabled asset is primary, and without the scan the flag's tokens are listed with
 * unknown balances. The outcomes share one shape through toHome.
 */
import { type Hex, isValidHexAddress } from '@nembra/primitives';
import { formatUnits } from 'viem';
import { getApprovalLogs } from '../approvalLogs';
import { type CardFeatureFlag, getSupportedTokensByChainId, type UsableFlagToken } from '../flags';
import { mapAllowanceToFundingStatus } from '../fundingStatus';
import { TIVRA_CAIP_CHAIN_ID } from '../networks';
import { type CardNode, findNode, lowerOf, type ScannedToken, scanTokens } from '../node';
import { type CardHomeData, emptyCardHomeData, type FundingAsset, FundingAssetStatus } from '../records';

type Request = {
  owner: string;
  flag: CardFeatureFlag | undefined;
  nodeUrls: readonly string[];
  report(error: unknown, operation: string): void;
};

/** The assets that cards may spend from an account, read from public chain data. It never throws. */
export async function getOnChainAssets({ owner, flag, nodeUrls, report }: Request): Promise<CardHomeData> {
  const { tuzoConnectAddresses, balanceScannerAddress } = flag?.chains?.[TIVRA_CAIP_CHAIN_ID] ?? {};
  const tokens = getSupportedTokensByChainId(flag, TIVRA_CAIP_CHAIN_ID);
  const { global, us } = tuzoConnectAddresses ?? {};
  // With incomplete configuration the result is an empty home, without a network call or a report.
  if (tokens.length === 0 || !global || !us || !balanceScannerAddress) return toHome([], null);
  try {
    const node = await findNode(nodeUrls);
    // The order matters: toAsset reads the allowances by position, global first and us second.
    const spenders = [global, us] as Hex[];
    const scanned = await scanTokens(node, {
      scanner: balanceScannerAddress,
      owner: owner as Hex,
      tokens: tokens.map(({ address }) => address as Hex).filter((address) => isValidHexAddress(address)),
      spenders,
    });
    const assets = scanned.flatMap((one) => toAsset(one, tokens, owner));
    // This step has its own catch so that a failed log lookup does not discard the balances
    // already read.
    const primary = await pickPrimary({ assets, owner: owner as Hex, spenders, node }).catch((error) => {
      report(error, 'pickOnChainPrimaryAsset');
      return pickFirstEnabled(assets);
    });
    return toHome(assets, primary);
  } catch (error) {
    report(error, 'getOnChainAssets');
    // After a failed scan the tokens are still shown, so a network problem does not look like an
    // account without assets.
    const unread = tokens.flatMap((token) => toUnreadAsset(token, owner));
    return toHome(unread, unread[0] ?? null);
  }
}

function toAsset({ address, allowances, balance }: ScannedToken, tokens: readonly UsableFlagToken[], owner: string) {
  // The comparison ignores case because the flag and the scan may write the same address with
  // different capitals.
  const token = tokens.find((one) => one.address.toLowerCase() === address.toLowerCase());
  // Without the decimals the amount is unknown.
  if (!token || typeof token.decimals !== 'number') return token ? toUnreadAsset(token, owner) : [];
  const { symbol, name, decimals } = token;
  const [global = 0n, us = 0n] = allowances;
  // The two allowances are not added up: a non-zero us allowance wins. With 6 decimals, global
  // 5000000 and us 0 give a cap of "5", while us 2000000 gives "2".
  const allowance = us || global;
  const spendingCap = formatUnits(allowance, decimals);
  const asset: FundingAsset = {
    symbol: symbol ?? '',
    name: name ?? '',
    address,
    walletAddress: owner,
    decimals,
    chainId: TIVRA_CAIP_CHAIN_ID,
    spendableBalance: formatUnits(lowerOf(balance, allowance), decimals),
    spendingCap,
    priority: 0,
    status: mapAllowanceToFundingStatus(Number(spendingCap)),
  };
  // A token without a symbol is left out; the array form lets flatMap drop it.
  return asset.symbol ? [asset] : [];
}

/**
 * The empty balance means "not read", unlike "0", which would claim an empty account. The inactive
 * status keeps such a token out of listEnabled.
 */
const toUnreadAsset = ({ symbol, name, address, decimals }: UsableFlagToken, owner: string): FundingAsset[] =>
  symbol
    ? [
        {
          symbol,
          name: name || symbol,
          address,
          walletAddress: owner,
          decimals: decimals ?? undefined,
          chainId: TIVRA_CAIP_CHAIN_ID,
          spendableBalance: '',
          spendingCap: '0',
          priority: 0,
          status: FundingAssetStatus.Inactive,
        },
      ]
    : [];

const toHome = (assets: FundingAsset[], primary: FundingAsset | null): CardHomeData => ({
  ...emptyCardHomeData(),
  primaryFundingAsset: primary,
  fundingAssets: assets,
  availableFundingAssets: assets,
  actions: [{ type: 'add_funds', enabled: true }],
});

/**
 * Limited assets count as enabled too.
 */
const listEnabled = (assets: readonly FundingAsset[]) =>
  assets.filter(({ status }) => status !== FundingAssetStatus.Inactive);
/**
 * Falls back to an asset that is not enabled, and to null for an empty list.
 */
const pickFirstEnabled = (assets: readonly FundingAsset[]) => listEnabled(assets)[0] ?? assets[0] ?? null;

/** The chain stores no spending order: the token approved last counts as the one that is spent. */
async function pickPrimary({
  assets,
  owner,
  spenders,
  node,
}: {
  assets: readonly FundingAsset[];
  owner: Hex;
  spenders: readonly Hex[];
  node: CardNode;
}): Promise<FundingAsset | null> {
  const enabled = listEnabled(assets);
  // With fewer than two enabled assets there is nothing to choose between, so the log request is
  // saved.
  if (enabled.length < 2) return pickFirstEnabled(assets);
  const tokens = enabled.map(({ address }) => address as Hex);
  const logs = await getApprovalLogs(node, { owner, tokens, spenders });
  // An approval of zero is a revocation and is passed over: A 5, B 9, then A 0 yields B. This
  // relies on logs that run from oldest to newest.
  const last = logs.findLast(({ value }) => value > 0n);
  // If no log fits, last is undefined, nothing matches and the first enabled asset is used.
  return enabled.find(({ address }) => address.toLowerCase() === last?.token.toLowerCase()) ?? pickFirstEnabled(assets);
}
