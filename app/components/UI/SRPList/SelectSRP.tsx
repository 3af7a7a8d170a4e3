import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { SRPList, type SRPListProps } from './SRPList';

/** Lets the user choose a phrase, to look at it unless its host wants something else. */
export function SelectSRP({ onKeyringSelect, ...list }: Partial<SRPListProps>) {
  const { navigate } = useNavigation<NavigationReference>();
  const reveal = (keyringId: string) =>
    navigate(RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL, { shouldUpdateNav: true, keyringId });
  return <SRPList {...list} onKeyringSelect={onKeyringSelect ?? reveal} />;
}
