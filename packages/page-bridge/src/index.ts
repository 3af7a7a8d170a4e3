/** Connects a page in a browser's frame with the wallet, as a web view would. Only for development and tests. */

export { PAGE_BRIDGE_HELLO, PAGE_BRIDGE_SCRIPT, withPageBridge } from './pageBridgeScript';
export { type PageCommand, type PageReport, readPageReport } from './protocol';
