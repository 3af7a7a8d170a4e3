import { type CardFeatureFlag, isCardContract } from '@nembra/card-controller';
import {
  areAddressesEqual,
  type Hex,
  STAKING_CONTRACT_ADDRESS_BY_CHAINID,
  toEvmCaipChainId,
  toHex,
} from '@nembra/primitives';
import { lendingPools } from '~/constants/earn';
import { strings } from '~/locales/i18n';
import { getVornContracts } from '~/util/vorn/contracts';

/** The name of a contract that the wallet's own staking, lending, card and VORN features use. */
export function getOwnContractName(
  address: string,
  chainId: Hex,
  cardFlag: CardFeatureFlag | undefined,
): string | undefined {
  if (isCardContract(cardFlag, { caipChainId: toEvmCaipChainId(chainId), address })) {
    return strings('confirm.card_contract');
  }
  if (areAddressesEqual(STAKING_CONTRACT_ADDRESS_BY_CHAINID[chainId], address)) {
    return strings('confirm.staking_contract');
  }
  const vorn = getVornContracts();
  if (vorn.chainHex === chainId) {
    if (areAddressesEqual(vorn.exchangeAddress, address)) return strings('confirm.vorn_exchange');
    if (areAddressesEqual(vorn.stakingAddress, address)) return strings('confirm.vorn_staking');
  }
  const lender = lendingPools.find((one) => areAddressesEqual(one.pool, address) && toHex(one.chainId) === chainId);
  if (!lender) return undefined;
  const protocol = lender.protocol.charAt(0).toUpperCase() + lender.protocol.slice(1);
  return strings('confirm.lending_pool', { protocol });
}
