export * from './reminders/BackupAlert';
export * from './reminders/ProtectWalletModal';
