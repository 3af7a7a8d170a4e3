import { InactiveMark } from '~/components/UI/AssetActivation';
import { KusdConversionAssetListCta } from '~/components/UI/Kusd';
import type { Hubs } from '~/util/tables';

export const TOKEN_LIST_TABLES: Hubs['tokenList'] = {
  offers: { kusd: () => KusdConversionAssetListCta },
  marks: { inactive: () => InactiveMark },
};
