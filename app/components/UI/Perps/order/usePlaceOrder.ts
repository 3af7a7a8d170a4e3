import { DEPOSIT_CONSTANTS, type PerpsOrderParams } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { getPerpsController } from '~/core/Perps';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { ActiveAbTests } from '../frame/usePerpsNavigation';
import { toPerpsEntryAttribution } from '../trading/derivePerpsTradeAction';
import { usePerpsTrading } from '../trading/usePerpsTrading';
import { keepOrderForm, type PerpsOrderForm, readWish } from './orderForm';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';
import { toOrderParams } from './reckonOrder';
import type { PerpsOrderFigures } from './useOrderFigures';
import type { OrderPayToken } from './useOrderPayTokens';
import { RESERVE, useOrdersOnTheirWay } from './useOrdersOnTheirWay';

const { MODALS } = RouteNames.PERPS;

/** Places the order on the screen once. Resolves to whether the exchange accepted it. */
export function usePlaceOrder({
  source,
  hasReduceOnlySwitch,
  transactionActiveAbTests,
}: {
  source?: string;
  hasReduceOnlySwitch?: boolean;
  transactionActiveAbTests?: ActiveAbTests;
} = {}) {
  const { navigate } = useNavigation<NavigationReference>();
  const { orderForm, setSent, trader, payToken } = usePerpsOrderContext();
  const figures = usePerpsOrderFigures();
  const { placeOrder, depositWithOrder } = usePerpsTrading();
  const [isPlacing, setPlacing] = useState(false);
  const isBusy = useRef(false);
  const sent = useRef<PerpsOrderForm>(undefined);
  const wish = readWish(orderForm);
  const isLikeOneOnItsWay = useOrdersOnTheirWay(orderForm.asset).some((one) => one.wish === wish);

  async function submit(send: (params: PerpsOrderParams) => Promise<boolean>): Promise<boolean> {
    // A press while the screen is closing must not send the same form again.
    if (isBusy.current || sent.current === orderForm) return false;
    // The order would join a position with cross margin, which puts the whole balance at risk.
    if (figures.position?.leverage.type === 'cross' && !orderForm.reduceOnly) {
      navigate(MODALS.ROOT, { screen: MODALS.CROSS_MARGIN_WARNING });
      return false;
    }
    isBusy.current = true;
    setPlacing(true);
    // A user who leaves or closes the app now must not find the order filled in once more.
    setSent(true);
    getPerpsController()?.clearPendingTradeConfiguration(orderForm.asset);
    try {
      const { protocolFeeRate } = figures.fees;
      const trackingData = {
        ...(source && { source }),
        ...toPerpsEntryAttribution({ source }),
        ...(protocolFeeRate !== undefined && { hlFeeRate: protocolFeeRate }),
      };
      const isSent = await send({ ...toOrderParams(orderForm, { ...figures, hasReduceOnlySwitch }), trackingData });
      if (isSent) sent.current = orderForm;
      else {
        setSent(false);
        keepOrderForm(orderForm, trader);
      }
      return isSent;
    } finally {
      isBusy.current = false;
      setPlacing(false);
    }
  }

  async function place(): Promise<boolean> {
    if (!figures.canPlace) return false;
    const { position } = figures;
    return submit(async (params) => (await placeOrder(params, { trader, wish, position })).success);
  }

  /** Opens a deposit for the order. Resolves to whether it was sent; the order is placed once it arrives. */
  async function payAndPlace(): Promise<boolean> {
    const dollars = getMissingDollars(figures, payToken);
    const origin = { trader, wish, payToken, transactionActiveAbTests };
    return dollars !== undefined && submit((params) => depositWithOrder(dollars, params, origin));
  }
  return {
    place,
    payAndPlace,
    isPlacing,
    /** An equal order is on its way, so the button places another one. */
    isAnother: isLikeOneOnItsWay && !isPlacing,
  };
}

/**
 * The deposit needed for the order, in dollars: what the perps balance lacks, or all of it if the user chose another
 * token to pay with. Undefined if the order needs none, or if something else prevents it too.
 */
export function getMissingDollars(
  { obstacles, requiredMargin, fees, availableBalance, size, isMarketKnown, canPlace }: PerpsOrderFigures,
  payToken?: OrderPayToken,
): string | undefined {
  const [first, ...others] = obstacles;
  const lacksMargin = isMarketKnown && first?.kind === 'margin' && others.length === 0 && Number(size) > 0;
  const needsDeposit = payToken ? canPlace && requiredMargin > 0 : lacksMargin;
  if (!needsDeposit) return undefined;
  const cost = (requiredMargin + (fees.totalFee ?? 0)) * RESERVE;
  const missing = payToken ? cost : cost - availableBalance;
  return Math.max(Number(DEPOSIT_CONSTANTS.MinAmount), Math.ceil(missing)).toFixed();
}
