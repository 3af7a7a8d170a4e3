export { agenticApprovalLink, connectLink } from './links';
export { SheetActionView } from './SheetActionView';
