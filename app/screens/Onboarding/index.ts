export { BackupAlert } from './reminders/BackupAlert';
export { ProtectWalletModal } from './reminders/ProtectWalletModal';
