import { useNavigation } from '@react-navigation/native';
import { useParams } from '~/util/navigation/navUtils';
import { QuickBuy } from './QuickBuy';
import type { QuickBuyParams } from './types';

/** The sheet as a separate route, which any screen can open. */
export function QuickBuySheet() {
  const { goBack } = useNavigation();
  return <QuickBuy.Root isVisible onClose={goBack} {...useParams<QuickBuyParams>()} />;
}
