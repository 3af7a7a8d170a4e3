import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { SRPList, type SRPListProps } from './SRPList';

/** Lets the user choose a recovery phrase. By default the chosen phrase is then shown. */
export function SelectSRP({ onKeyringSelect, ...list }: Partial<SRPListProps>) {
  const { navigate } = useNavigation<NavigationReference>();
  const reveal = (keyringId: string) =>
    navigate(RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL, { shouldUpdateNav: true, keyringId });
  return <SRPList {...list} onKeyringSelect={onKeyringSelect ?? reveal} />;
}
