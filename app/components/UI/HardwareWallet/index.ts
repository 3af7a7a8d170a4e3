export { HardwareWalletBottomSheet } from './sheet/HardwareWalletBottomSheet';
export { HardwareWalletHost } from './sheet/HardwareWalletHost';
