export { PAGE_BRIDGE_HELLO, PAGE_BRIDGE_SCRIPT, withPageBridge } from './pageBridgeScript';
export { type PageCommand, type PageReport, readPageReport } from './protocol';
