export { createDeepLinkModalNavDetails, DeepLinkModalLinkType } from '~/core/DeeplinkManager';
export { assetLink, findLinkedAsset } from './assetLink';
export { batchSellLink } from './batchSellLink';
export { corvelLink } from './corvelLink';
export { createAccountLink } from './createAccountLink';
export { DeepLinkModal } from './DeepLinkModal';
export { sendLink } from './sendLink';
export { swapLink } from './swapLink';
export { walletConnectLink } from './walletConnectLink';
