import { useNavigation } from '@react-navigation/native';
import { EngineHolder } from '~/core/Engine/holder';
import { ImmersveFundingApproval } from './ImmersveFundingApproval';

/** Sets a new limit for an existing card. */
export function ImmersveLimit() {
  const { goBack } = useNavigation();
  const finish = async () => {
    const { CardController } = EngineHolder.context;
    CardController.invalidateFetch();
    void CardController.fetchCardHomeData({ force: true });
    goBack();
  };
  return <ImmersveFundingApproval goOn={finish} />;
}
