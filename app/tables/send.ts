import { moxelNameLookUp } from '~/components/UI/Moxels';
import { type Hubs, OWN } from '~/util/tables';

export const SEND_TABLES: Hubs['send'] = {
  recipientLookUps: {
    ens: OWN,
    moxels: () => moxelNameLookUp,
  },
};
