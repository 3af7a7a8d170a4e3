/** The script that gives web pages the wallet as `window.ethereum`. */

export { CAIP_CHANNEL, EIP1193_CHANNEL, NOTIFICATION_NAMES, PAGE_TARGET, type ProviderMessage } from './protocol';
export { InpageBridgeWeb3 } from './providerScript';
export { JS_IFRAME_POST_MESSAGE_TO_PROVIDER, JS_POST_MESSAGE_TO_PROVIDER } from './replyScripts';
