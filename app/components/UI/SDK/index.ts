export { agenticApprovalLink, connectLink, sdkLink } from './links';
export { SheetActionView } from './SheetActionView';
