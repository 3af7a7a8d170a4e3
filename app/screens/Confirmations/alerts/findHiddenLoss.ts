import { type Hex, isSameHex } from '@nembra/primitives';
import { toFunctionSelector } from 'viem';
import { stakingVaults } from '~/constants/earn';

/** A loss that a simulation does not show, because no balance of the account changes. */
export type HiddenLoss = { kind: 'stake'; owner: Hex } | { kind: 'smartWallet' } | { kind: 'order' };

const HARVEST = '(bytes32,int160,uint160,bytes32[])';
/** The index of the argument that names the new owner of the stake, or the recipient of its liquid tokens. */
const OWNER_INDEX: Readonly<Record<string, number>> = {
  [toFunctionSelector('deposit(address,address)')]: 0,
  [toFunctionSelector(`updateStateAndDeposit(address,address,${HARVEST})`)]: 0,
  [toFunctionSelector('enterExitQueue(uint256,address)')]: 1,
  [toFunctionSelector('mintOsToken(address,uint256,address)')]: 0,
  [toFunctionSelector('depositAndMintOsToken(address,uint256,address)')]: 0,
  [toFunctionSelector(`updateStateAndDepositAndMintOsToken(address,uint256,address,${HARVEST})`)]: 0,
};
/** Contract wallets execute these calls without a signature when their owner is the sender. */
const SMART_WALLET_CALLS = [
  toFunctionSelector('execTransaction(address,uint256,bytes,uint8,uint256,uint256,uint256,address,address,bytes)'),
  toFunctionSelector('approveHash(bytes32)'),
];
/** An exchange accepts an order without a signature when its maker sends it. */
const VALIDATE = toFunctionSelector(
  'validate(((address,address,(uint8,address,uint256,uint256,uint256)[],(uint8,address,uint256,uint256,uint256,address)[],uint8,uint256,uint256,bytes32,uint256,bytes32,uint256),bytes)[])',
);
const PRE_SIGN = toFunctionSelector('setPreSignature(bytes,bool)');
const SELECTOR_LENGTH = 10;
const WORD_LENGTH = 64;

export function findHiddenLoss(
  { to, data = '0x' }: { to?: Hex; data?: Hex },
  { chainId = '0x0', ownAddresses }: { chainId?: Hex; ownAddresses: readonly string[] },
): HiddenLoss | undefined {
  const selector = data.slice(0, SELECTOR_LENGTH).toLowerCase() as Hex;
  if (SMART_WALLET_CALLS.includes(selector)) return { kind: 'smartWallet' };
  const wordEnd = (index: number) => SELECTOR_LENGTH + WORD_LENGTH * (index + 1);
  // With `false`, `setPreSignature` cancels an order.
  const isOrder = selector === VALIDATE || (selector === PRE_SIGN && !/^0*$/.test(data.slice(wordEnd(0), wordEnd(1))));
  if (isOrder) return { kind: 'order' };
  const ownerIndex = OWNER_INDEX[selector];
  if (ownerIndex === undefined || !isSameHex(stakingVaults[chainId], to)) return undefined;
  const owner: Hex = `0x${data.slice(wordEnd(ownerIndex) - 40, wordEnd(ownerIndex))}`;
  return ownAddresses.some((own) => isSameHex(own, owner)) ? undefined : { kind: 'stake', owner };
}
