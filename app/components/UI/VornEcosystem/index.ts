export { EcosystemPage } from './EcosystemPage';
