export * from './Wallet';
