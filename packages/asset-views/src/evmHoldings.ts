/*
 * Turns balances keyed by account id and asset id into views for EVM accounts, keyed by hex chain
 * id and address. The functions walk the accounts from `listHolders`, find chain, address and kind
 * with `locateEvmAsset`, and fill nested records through `slotOf`. Assets that can't be located,
 * for example for lack of metadata, are left out. Each call builds a new result and leaves the
 * source as it is.
 */
import { entriesOf, toChecksumAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { parseBalanceWithDecimals } from './amounts';
import { listHolders, locateEvmAsset } from './locateAsset';
import { slotOf } from './slotOf';
import type { AccountsByChainId, AccountsById, AllIgnoredTokens, AllTokens, AssetFields, TokenBalances } from './types';

export type HoldingFields = AssetFields<'assetsBalance' | 'assetsInfo' | 'customAssets'> & { accounts: AccountsById };

/** The native and the staked balance of every EVM account. */
export function toAccountsByChainId(source: HoldingFields): AccountsByChainId {
  const accountsByChainId: AccountsByChainId = {};
  for (const { account } of listHolders(source, 'evm')) {
    for (const [assetId, { amount }] of entriesOf(source.assetsBalance[account.id])) {
      const asset = locateEvmAsset(assetId, source);
      if (!asset || asset.kind === 'token') continue;
      const onChain = slotOf(accountsByChainId, asset.chainId, {});
      // Account keys are checksummed here, unlike in the other views, and `listNativeCoins` looks
      // them up that way. The default gives an account that only has a stake a `balance` of zero.
      const entry = slotOf(onChain, toChecksumAddress(account.address), { balance: '0x0' });
      const field = asset.kind === 'native' ? 'balance' : 'stakedBalance';
      entry[field] = parseBalanceWithDecimals(amount ?? '0', asset.info.decimals);
    }
  }
  return accountsByChainId;
}

/** The tokens of every EVM account. Those that the user hid are in `toAllIgnoredTokens` instead. */
export function toAllTokens(source: HoldingFields & AssetFields<'assetPreferences'>): AllTokens {
  const allTokens: AllTokens = {};
  for (const { account, assetIds } of listHolders(source, 'evm')) {
    for (const assetId of assetIds) {
      const asset = locateEvmAsset(assetId, source);
      if (asset?.kind !== 'token' || source.assetPreferences[assetId]?.hidden) continue;
      const { symbol, decimals, name, image } = asset.info;
      const tokens = slotOf(slotOf(allTokens, asset.chainId, {}), account.address, []);
      tokens.push({ address: asset.address, symbol, decimals, name, ...(image && { image }) });
    }
  }
  return allTokens;
}

/** A token is hidden for all accounts at once. */
export function toAllIgnoredTokens(source: HoldingFields & AssetFields<'assetPreferences'>): AllIgnoredTokens {
  const ignored: AllIgnoredTokens = {};
  const holders = listHolders(source, 'evm');
  for (const [assetId, { hidden }] of entriesOf(source.assetPreferences)) {
    const asset = hidden ? locateEvmAsset(assetId, source) : undefined;
    if (asset?.kind !== 'token') continue;
    // Preferences name no account, so a hidden token is listed for every EVM holder, even one that
    // doesn't own it.
    for (const { account } of holders)
      slotOf(slotOf(ignored, asset.chainId, {}), account.address, []).push(asset.address);
  }
  return ignored;
}

/**
 * Staked coins are left out, unless `includeStaked` lists them under the staking contract's address, with those that
 * leave the stake.
 */
export function toTokenBalances(source: HoldingFields, { includeStaked = false } = {}): TokenBalances {
  const tokenBalances: TokenBalances = {};
  for (const { account, assetIds } of listHolders(source, 'evm')) {
    const chains = slotOf(tokenBalances, account.address, {});
    for (const assetId of assetIds) {
      const asset = locateEvmAsset(assetId, source);
      const balance = source.assetsBalance[account.id]?.[assetId];
      // A token without a balance, such as one added by hand, is kept and gets zero below, whereas
      // coins and stakes need a balance entry.
      if (!asset || (asset.kind === 'staked' && !includeStaked) || (asset.kind !== 'token' && !balance)) continue;
      // The coin goes under the zero address instead of `asset.address`, and `isNativeOrStaked`
      // recognizes it by that.
      const address = asset.kind === 'native' ? ZERO_ADDRESS : asset.address;
      const { amount = '0', leaving = '0' } = balance ?? {};
      // BigNumber adds the decimal strings exactly and `toFixed` keeps exponents out: '1.2' staked
      // and '0.3' leaving give '1.5'.
      const total = asset.kind === 'staked' ? BigNumber.sum(amount, leaving).toFixed() : amount;
      slotOf(chains, asset.chainId, {})[address] = parseBalanceWithDecimals(total, asset.info.decimals);
    }
  }
  return tokenBalances;
}
