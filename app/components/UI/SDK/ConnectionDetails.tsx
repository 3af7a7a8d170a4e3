import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { getOriginProvenance } from '~/core/RemoteConnections';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { describeOrigin } from '~/screens/Confirmations';
import type { RootState } from '~/store/types';
import { formatDateAndTime } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { isUnverifiableOrigin } from '~/util/origins';

/** Shows when and how a site or app was connected. */
export function ConnectionDetails() {
  const tw = useTailwind();
  const { hostInfo, connectionDateTime } = useParams<RouteParams[typeof RouteNames.SHEET.CONNECTION_DETAILS]>();
  const { origin = '' } = hostInfo.metadata;
  const since = useSelector((state: RootState) => readConnectionTime(state, origin));
  const isRemote = isUnverifiableOrigin(origin);
  const rows = [
    {
      label: strings(isRemote ? 'sdk.details.app' : 'sdk.details.site'),
      value: getOriginProvenance(origin)?.selfReported || describeOrigin(origin),
    },
    {
      label: strings(since ? 'sdk.details.connected' : 'sdk.details.opened'),
      value: formatTime(since ?? connectionDateTime),
    },
    { label: strings('sdk.details.way'), value: strings(isRemote ? 'sdk.details.relay' : 'sdk.details.browser') },
  ];
  return (
    <TitledSheet title={strings('sdk.details.title')} onClose={useCloseScreen()}>
      <View style={tw('gap-5 pb-4')}>
        {rows.map(({ label, value }) => (
          <View key={label} style={tw('gap-0.5')}>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {label}
            </Text>
            <Text>{value}</Text>
          </View>
        ))}
      </View>
    </TitledSheet>
  );
}

function readConnectionTime({ engine }: RootState, origin: string): number | undefined {
  const subjects = engine.backgroundState.PermissionController?.subjects ?? {};
  const permissions = Object.hasOwn(subjects, origin) ? Object.values(subjects[origin]?.permissions ?? {}) : [];
  return permissions.length > 0 ? Math.min(...permissions.map(({ date }) => date)) : undefined;
}

const formatTime = (time: number): string => formatDateAndTime(time);
