import { isEthAddress, isSafeChainId, toHex } from '@nembra/primitives';
import type { ScannedData } from '~/navigation/routes';
import { isValidAddressInputViaQRCode } from '~/util/address';
import { isValidMnemonic, parseSeedPhrase } from '~/util/mnemonic';

/** Parsers for scanned texts. The first one that recognizes the text is used. */
const READERS: ((text: string) => ScannedData | undefined)[] = [
  readRecoveryPhrase,
  readPrivateKey,
  readPaymentLink,
  readForeignPaymentLink,
  readAddress,
  (text) => (text.startsWith('wc:') ? { walletConnectURI: text } : undefined),
];

export function readScannedText(text: string): ScannedData {
  for (const read of READERS) {
    const data = read(text.trim());
    if (data) return data;
  }
  return {};
}

function readRecoveryPhrase(text: string): ScannedData | undefined {
  const seed = parseSeedPhrase(text);
  return isValidMnemonic(seed) ? { seed } : undefined;
}

function readPrivateKey(text: string): ScannedData | undefined {
  const [, key] = /^(?:0x)?([0-9a-f]{64})$/i.exec(text) ?? [];
  return key ? { private_key: key } : undefined;
}

// In "ethereum:<token>/transfer?address=…", as exchanges show it for a deposit, the first address is a contract, where
// a payment would be lost.
function readPaymentLink(text: string): ScannedData | undefined {
  const [, target, chainId, call, query] =
    /^ethereum:(?:pay-)?(\w+)(?:@(\d+))?(\/transfer)?(?:\?(.*))?$/i.exec(text) ?? [];
  const address = call ? new URLSearchParams(query).get('address') : target;
  if (!isEthAddress(address) || (chainId && !isSafeChainId(chainId))) return undefined;
  // Token links without a network mean Ethereum.
  const network = chainId ?? (call && '1');
  return { target_address: address, action: 'send-eth', ...(network && { chain_id: toHex(network) }) };
}

/** A payment also arrives without these parameters. Without a memo or a reference, the recipient could not match it. */
const DISPENSABLE = ['amount', 'label', 'message'];

// Payment links such as "bitcoin:<address>?amount=0.1", as shown by wallets and shops.
function readForeignPaymentLink(text: string): ScannedData | undefined {
  const [, chain = '', address = '', query] = /^(bitcoin|solana|tron|stellar):([^?]+)(?:\?(.*))?$/i.exec(text) ?? [];
  const names = [...new URLSearchParams(query).keys()].map((name) => name.toLowerCase());
  // Bitcoin links mark required parameters with "req-". All others are optional.
  const isNeeded = (name: string) => (/^bitcoin$/i.test(chain) ? name.startsWith('req-') : !DISPENSABLE.includes(name));
  if (names.some(isNeeded)) return undefined;
  // QR codes may contain the address in capitals, which makes them smaller.
  return readAddress(/^BC1[A-Z\d]+$/.test(address) ? address.toLowerCase() : address);
}

function readAddress(text: string): ScannedData | undefined {
  // An address that was copied from two lines has a break in it.
  const address = text.replace(/\s+/, '');
  return !address.includes(':') && isValidAddressInputViaQRCode(address) ? { target_address: address } : undefined;
}
