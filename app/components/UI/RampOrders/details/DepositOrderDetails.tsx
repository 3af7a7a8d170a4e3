import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { ErrorView } from '~/components/UI/Ramp';
import { strings } from '~/locales/i18n';
import { getOrderById } from '~/selectors/fiatOrders';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { readFiatOrder } from '../orderFacts';
import { OrderDetailsView } from './OrderDetailsView';
import { leadBack } from './RampOrderDetailsScreen';

/** An older purchase from the native provider, from before the ramps controller stored them. */
export function DepositOrderDetails() {
  const { orderId } = useParams<{ orderId: string }>();
  const { goBack } = useNavigation();
  const order = useSelector((state: RootState) => getOrderById(state, orderId));
  if (order) return <OrderDetailsView order={readFiatOrder(order)} onBack={goBack} />;
  return <ErrorView asScreen description={strings('ramps_order_details.not_found')} {...leadBack(goBack)} />;
}
