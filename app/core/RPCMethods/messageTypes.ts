/** Method names that are used in several places. */
export const MESSAGE_TYPE = {
  ETH_SIGN_TYPED_DATA: 'eth_signTypedData',
  ETH_SIGN_TYPED_DATA_V1: 'eth_signTypedData_v1',
  ETH_SIGN_TYPED_DATA_V3: 'eth_signTypedData_v3',
  ETH_SIGN_TYPED_DATA_V4: 'eth_signTypedData_v4',
  PERSONAL_SIGN: 'personal_sign',
  ADD_ETHEREUM_CHAIN: 'wallet_addEthereumChain',
  SWITCH_ETHEREUM_CHAIN: 'wallet_switchEthereumChain',
  WATCH_ASSET: 'wallet_watchAsset',
  ETH_REQUEST_ACCOUNTS: 'eth_requestAccounts',
  WALLET_CREATE_SESSION: 'wallet_createSession',
  WALLET_INVOKE_METHOD: 'wallet_invokeMethod',
  WALLET_GET_SESSION: 'wallet_getSession',
  WALLET_REVOKE_SESSION: 'wallet_revokeSession',
  GET_PROVIDER_STATE: 'nembra_getProviderState',
} as const;

/** Returns the method that a request is about: a session over several chains names it within the request. */
export function getInvokedMethod({ method, params }: { method?: unknown; params?: unknown }): unknown {
  return method === MESSAGE_TYPE.WALLET_INVOKE_METHOD ? Object(Object(params).request).method : method;
}

/** These methods are refused: the wallet would sign something that it cannot show. */
export const UNSUPPORTED_RPC_METHODS: ReadonlySet<string> = new Set(['eth_signTransaction']);
