import { cleanLabel, type Hex, isRecord, isSafeChainId, rpcErrors, tryParseUrl } from '@nembra/primitives';
import { isPrefixedFormattedHexString } from '~/util/networks';

export type AddChainRequest = {
  chainId: Hex;
  chainName: string;
  firstValidRPCUrl: string;
  firstValidBlockExplorerUrl: string | null;
  ticker: string;
};

const KEYS = ['chainId', 'chainName', 'blockExplorerUrls', 'nativeCurrency', 'rpcUrls', 'iconUrls'];
const LONGEST_CHAIN_NAME = 50;
/** More than any real network offers. */
const MOST_URLS = 20;
const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '[::1]'];

/** Validates a page's description of a network. Each error says what was expected. */
export function validateAddEthereumChainParams(params: unknown): AddChainRequest {
  const [record] = Array.isArray(params) ? params : [];
  if (!isRecord(record)) {
    throw rpcErrors.invalidParams(`Expected single, object parameter. Received:\n${JSON.stringify(params)}`);
  }
  const unexpected = Object.keys(record).filter((key) => !KEYS.includes(key));
  if (unexpected.length > 0) {
    throw rpcErrors.invalidParams(
      `Received unexpected keys on object parameter. Unsupported keys:\n${unexpected.join()}`,
    );
  }
  const { chainId, rpcUrls, blockExplorerUrls = null, chainName = null, nativeCurrency = null } = record;
  return {
    chainId: validateChainId(chainId),
    firstValidRPCUrl: validateRpcUrls(rpcUrls),
    firstValidBlockExplorerUrl: validateBlockExplorerUrls(blockExplorerUrls),
    chainName: validateChainName(chainName),
    ticker: validateNativeCurrency(nativeCurrency),
  };
}

export function validateChainId(chainId: unknown): Hex {
  const lowerCase = typeof chainId === 'string' ? chainId.toLowerCase() : undefined;
  if (!isPrefixedFormattedHexString(lowerCase)) {
    throw rpcErrors.invalidParams(
      `Expected 0x-prefixed, unpadded, non-zero hexadecimal string 'chainId'. Received:\n${chainId}`,
    );
  }
  if (!isSafeChainId(lowerCase)) {
    throw rpcErrors.invalidParams(
      `Invalid chain ID "${lowerCase}": numerical value greater than max safe value. Received:\n${chainId}`,
    );
  }
  return lowerCase as Hex;
}

/** A page can name only an encrypted address, or one on this device. */
function validateRpcUrls(urls: unknown): string {
  const first = listTexts(urls).find((text) => {
    const url = tryParseUrl(text);
    return url?.protocol === 'https:' || (url?.protocol === 'http:' && LOOPBACK_HOSTS.includes(url.hostname));
  });
  if (first === undefined) {
    throw rpcErrors.invalidParams({
      message: `Expected an array with at least one valid string HTTPS url 'rpcUrls', Received:\n${urls}`,
    });
  }
  return first;
}

export function validateBlockExplorerUrls(urls: unknown): string | null {
  if (urls === null) return null;
  const first = listTexts(urls).find((text) => tryParseUrl(text)?.protocol === 'https:');
  if (first === undefined) {
    throw rpcErrors.invalidParams({
      message: `Expected null or array with at least one valid string HTTPS URL 'blockExplorerUrl'. Received: ${urls}`,
    });
  }
  return first;
}

function validateChainName(chainName: unknown): string {
  const name = typeof chainName === 'string' ? cleanLabel(chainName, LONGEST_CHAIN_NAME) : '';
  if (!name) {
    throw rpcErrors.invalidParams({ message: `Expected non-empty string 'chainName'. Received:\n${chainName}` });
  }
  return name;
}

/** Returns the ticker. */
export function validateNativeCurrency(nativeCurrency: unknown): string {
  if (nativeCurrency !== null) {
    if (!isRecord(nativeCurrency)) {
      throw rpcErrors.invalidParams({
        message: `Expected null or object 'nativeCurrency'. Received:\n${nativeCurrency}`,
      });
    }
    const { decimals, symbol } = nativeCurrency;
    if (decimals !== 18) {
      throw rpcErrors.invalidParams({
        message: `Expected the number 18 for 'nativeCurrency.decimals' when 'nativeCurrency' is provided. Received: ${decimals}`,
      });
    }
    if (!symbol || typeof symbol !== 'string') {
      throw rpcErrors.invalidParams({ message: `Expected a string 'nativeCurrency.symbol'. Received: ${symbol}` });
    }
  }
  const ticker = (nativeCurrency as { symbol: string } | null)?.symbol ?? 'ETH';
  // `cleanLabel` removes invisible characters, so a symbol with any of them is refused.
  if (ticker.length > 6 || cleanLabel(ticker) !== ticker) {
    throw rpcErrors.invalidParams({
      message: `Expected 1-6 character string 'nativeCurrency.symbol'. Received:\n${ticker}`,
    });
  }
  return ticker;
}

function listTexts(value: unknown): string[] {
  return Array.isArray(value) ? value.slice(0, MOST_URLS).filter((entry) => typeof entry === 'string') : [];
}
