export { forgetBrowserData } from './forgetBrowserData';
export { PageChannel, type PageChannelHost } from './PageChannel';
export {
  buildDocumentUrlForUrlBarScript,
  buildWebClipboardPolyfillScript,
  buildWebShareResultScript,
  DOCUMENT_URL_FOR_URL_BAR,
  PAGE_SCRIPT,
  PageMessageType,
  WEB_DOWNLOAD_MESSAGE_TYPE,
  WEB_SHARE_MESSAGE_TYPE,
} from './pageScripts';
