/** Lets a page in a browser's frame talk to the wallet as a phone's web view would. For running and testing only. */

export { PAGE_BRIDGE_HELLO, PAGE_BRIDGE_SCRIPT, withPageBridge } from './pageBridgeScript';
export { type PageCommand, type PageReport, readPageReport } from './protocol';
