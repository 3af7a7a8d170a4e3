export { SelectSRP } from './SelectSRP';
export { SRPList, type SRPListProps } from './SRPList';
