export * from './RevealPrivateCredential';
