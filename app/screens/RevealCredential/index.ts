export { createRevealCredentialNavDetails, RevealPrivateCredential, RevealSrpStage } from './RevealPrivateCredential';
