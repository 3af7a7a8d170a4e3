export { createUIQueryClient } from './createUIQueryClient';
export { DATA_SERVICES, ReactQueryService, reactQueryService } from './ReactQueryService';
