/*
 * Computes the Polygon address of an owner's deposit wallet without deploying it, by repeating the
 * CREATE2 calculation locally. The owner goes into the proxy's arguments, and these feed both the
 * salt and the init code hash. Two kinds of proxy are possible, one with a fixed implementation
 * and one that follows the factory's beacon, so each owner has two candidate addresses. Chain
 * reads are needed just to choose between them; the derivations themselves are pure.
 */
import { type Hex, isRevert, safeToChecksumAddress, toErrorMessage, ZERO_ADDRESS } from '@nembra/primitives';
import { concat, decodeAbiParameters, encodeAbiParameters, getContractAddress, keccak256, size, toHex } from 'viem';
import { callPolygon, isSmartContractAddress } from './chain';

/** Deploys the wallets at the relayer's request. */
export const DEPOSIT_WALLET_FACTORY_ADDRESS = '0x00000000000Fb5C9ADea0298D729A0CB3823Cc07';
const DEPOSIT_WALLET_IMPLEMENTATION_ADDRESS = '0x58CA52ebe0DadfdF531Cde7062e76746de4Db1eB';
/** The selector of `BEACON()`. */
const BEACON_CALL = '0x49493a4d';

// The code of a proxy with arguments: a head that holds their length, the implementation or beacon address, and the
// rest.
const ERC1967_HEAD = 0x61003d3d8160233d3973n;
const ERC1967_TAIL =
  '0x60095155f3363d3d373d3d363d7f360894a13ba1a3210667c828492db98dca3e2076cc3735a920a3ca505d382bbc545af43d6000803e6038573d6000fd5b3d6000f3';
const BEACON_HEAD = 0x6100523d8160233d3973n;
const BEACON_TAIL =
  '0x60195155f3363d3d373d3d363d602036600436635c60da1b60e01b36527fa3f0ad74e5423aebfd80d3ef4346578335a9a72aeaee59ff6cb3582b35133d50545afa5036515af43d6000803e604d573d6000fd5b3d6000f3';

/**
 * Both heads end in 0x73, the opcode PUSH20, so the 20 bytes of `followed` must come directly
 * after the head. One changed byte in any piece gives a different wallet address.
 */
function hashInitCode(head: bigint, followed: Hex, tail: Hex, args: Hex): Hex {
  // The shift by 56 bits adds the length of the arguments to the two-byte operand after the
  // leading 0x61. Two encoded addresses take 64 bytes, so 0x003d becomes 0x007d, and for the
  // beacon head 0x0052 becomes 0x0092.
  const headWithLength = toHex(head + (BigInt(size(args)) << 56n), { size: 10 });
  return keccak256(concat([headWithLength, followed, tail, args]));
}

export function getDepositWalletCreate2Inputs(owner: Hex): { factory: Hex; args: Hex; salt: Hex } {
  const factory = DEPOSIT_WALLET_FACTORY_ADDRESS;
  // In lower case, because the encoder refuses mixed case without a valid checksum.
  const args = encodeAbiParameters([{ type: 'address' }, { type: 'address' }], [factory, owner.toLowerCase() as Hex]);
  // The salt hashes the same 64 bytes that end the init code, so it differs for each owner.
  return { factory, args, salt: keccak256(args) };
}

export function deriveDepositWalletUupsAddress(owner: Hex): Hex {
  const { factory: from, args, salt } = getDepositWalletCreate2Inputs(owner);
  const bytecodeHash = hashInitCode(ERC1967_HEAD, DEPOSIT_WALLET_IMPLEMENTATION_ADDRESS, ERC1967_TAIL, args);
  return getContractAddress({ opcode: 'CREATE2', from, salt, bytecodeHash });
}

export function deriveDepositWalletBeaconAddress({
  ownerAddress,
  beaconAddress,
}: {
  ownerAddress: Hex;
  beaconAddress: Hex;
}): Hex {
  const { factory: from, args, salt } = getDepositWalletCreate2Inputs(ownerAddress);
  const bytecodeHash = hashInitCode(BEACON_HEAD, beaconAddress, BEACON_TAIL, args);
  return getContractAddress({ opcode: 'CREATE2', from, salt, bytecodeHash });
}

/**
 * The address of an owner's wallet, deployed or not. Wallets from before the factory had a beacon keep their address.
 */
export async function resolveDepositWalletAddress({
  ownerAddress,
  readFactoryBeacon = readDepositWalletFactoryBeacon,
  isWalletDeployed = isSmartContractAddress,
}: {
  ownerAddress: Hex;
  readFactoryBeacon?: () => Promise<Hex | undefined>;
  isWalletDeployed?: (address: Hex) => Promise<boolean>;
}): Promise<Hex> {
  const uupsAddress = deriveDepositWalletUupsAddress(ownerAddress);
  const beaconAddress = await readFactoryBeacon();
  // Without a beacon the second check is skipped. With one, a wallet already deployed at the older
  // address still wins, so its owner is not sent to an empty address.
  if (!beaconAddress || (await isWalletDeployed(uupsAddress))) return uupsAddress;
  return deriveDepositWalletBeaconAddress({ ownerAddress, beaconAddress });
}

export async function readDepositWalletFactoryBeacon(): Promise<Hex | undefined> {
  try {
    return decodeBeaconAddress(await callPolygon(DEPOSIT_WALLET_FACTORY_ADDRESS, BEACON_CALL));
  } catch (error) {
    // A revert means that the factory has no beacon to report. Other failures must reject: taking
    // them for a missing beacon could yield the wrong address.
    if (isRevert(error)) return undefined;
    const reason = toErrorMessage(error);
    throw new Error(`Polymarket deposit wallet factory BEACON call failed: ${reason}`);
  }
}

export function decodeBeaconAddress(result: unknown): Hex | undefined {
  if (typeof result !== 'string') {
    throw new Error(`Polymarket deposit wallet factory BEACON returned non-string response: ${result}`);
  }
  // Empty return data and the zero address both count as no beacon.
  if (result === '0x') return undefined;
  try {
    const [beacon] = decodeAbiParameters([{ type: 'address' }], result as Hex);
    return beacon === ZERO_ADDRESS ? undefined : (safeToChecksumAddress(beacon) as Hex);
  } catch (error) {
    const reason = error instanceof Error ? error.message : 'Unknown decode error';
    throw new Error(`Polymarket deposit wallet factory BEACON returned malformed address data: ${result}. ${reason}`);
  }
}
