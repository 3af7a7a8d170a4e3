export { PasswordStep } from './password/PasswordStep';
export { useNewPassword } from './password/useNewPassword';
export { BackupAlert } from './reminders/BackupAlert';
export { ProtectWalletModal } from './reminders/ProtectWalletModal';
export { PROVIDERS, ProviderMark } from './social/providers';
