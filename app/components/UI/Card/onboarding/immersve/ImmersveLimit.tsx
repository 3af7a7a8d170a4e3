import { useNavigation } from '@react-navigation/native';
import { EngineHolder } from '~/core/Engine/holder';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { ImmersveFundingApproval } from './ImmersveFundingApproval';

/** Sets a new limit for an existing card. */
export function ImmersveLimit() {
  const navigation = useNavigation();
  const finish = async () => {
    const { CardController } = EngineHolder.context;
    CardController.invalidateFetch();
    void CardController.fetchCardHomeData({ force: true });
    goBackIfFocused(navigation);
  };
  return <ImmersveFundingApproval goOn={finish} />;
}
