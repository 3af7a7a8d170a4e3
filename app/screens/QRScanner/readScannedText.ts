import { isEthAddress, isSafeChainId, toHex } from '@nembra/primitives';
import type { ScannedData } from '~/navigation/routes';
import { isValidAddressInputViaQRCode } from '~/util/address';
import { isValidMnemonic } from '~/util/mnemonic';

/** What a scanned text may mean, a line for each. The first that recognises it holds. */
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
  const seed = text.toLowerCase().split(/\s+/).join(' ');
  return isValidMnemonic(seed) ? { seed } : undefined;
}

function readPrivateKey(text: string): ScannedData | undefined {
  const [, key] = /^(?:0x)?([0-9a-f]{64})$/i.exec(text) ?? [];
  return key ? { private_key: key } : undefined;
}

// In "ethereum:<token>/transfer?address=…" the first address is a contract: what is sent there is lost.
function readPaymentLink(text: string): ScannedData | undefined {
  const [, address, chainId] = /^ethereum:(?:pay-)?(\w+)(?:@(\d+))?(?:\?.*)?$/i.exec(text) ?? [];
  if (!isEthAddress(address) || (chainId && !isSafeChainId(chainId))) return undefined;
  return { target_address: address, action: 'send-eth', ...(chainId && { chain_id: toHex(chainId) }) };
}

/** Without these a payment still reaches its recipient. A memo or a reference tells them whose money it is. */
const DISPENSABLE = ['amount', 'label', 'message'];

// "bitcoin:<address>?amount=0.1", as wallets and shops show it.
function readForeignPaymentLink(text: string): ScannedData | undefined {
  const [, chain = '', address = '', query] = /^(bitcoin|solana|tron|stellar):([^?]+)(?:\?(.*))?$/i.exec(text) ?? [];
  const names = [...new URLSearchParams(query).keys()].map((name) => name.toLowerCase());
  // Bitcoin marks what a payment can't do without. All else is another way to pay, or a word to the payer.
  const isNeeded = (name: string) => (/^bitcoin$/i.test(chain) ? name.startsWith('req-') : !DISPENSABLE.includes(name));
  if (names.some(isNeeded)) return undefined;
  // In capitals a code is smaller.
  return readAddress(/^BC1[A-Z\d]+$/.test(address) ? address.toLowerCase() : address);
}

function readAddress(text: string): ScannedData | undefined {
  return !text.includes(':') && isValidAddressInputViaQRCode(text) ? { target_address: text } : undefined;
}
