import type { Hubs } from '~/util/tables';

export const DEVELOPER_TABLES: Hubs['developer'] = { options: {} };
