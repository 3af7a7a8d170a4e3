import { IconAlertSeverity } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { NoticeAction, NoticeScreen } from './NoticeScreen';

const { MODAL, SHEET } = RouteNames;

type Props = { title: string; description: string; switchOnLabel: string; testID: string };

/** Stands in the place of an area's screens while the wallet may ask nobody for anything. */
export function SwitchedOffScreen({ title, description, switchOnLabel, testID }: Props) {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  return (
    <NoticeScreen
      severity={IconAlertSeverity.Warning}
      title={title}
      description={description}
      onBack={goBack}
      testID={testID}
    >
      <NoticeAction
        label={switchOnLabel}
        onPress={() => navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.BASIC_FUNCTIONALITY })}
      />
    </NoticeScreen>
  );
}
