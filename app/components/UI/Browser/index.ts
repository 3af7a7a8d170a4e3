export { dappLink } from './dappLink';
