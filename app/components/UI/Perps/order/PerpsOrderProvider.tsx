import { createContext, type ReactNode, useContext, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { readTrader } from '../trading/tradeSteps';
import { keepOrderForm, type PerpsOrderForm, type PerpsOrderFormStart, startOrderForm } from './orderForm';
import { type OrderDefaults, type PerpsOrderFigures, useOrderFigures } from './useOrderFigures';
import type { OrderPayToken } from './useOrderPayTokens';

type Setters = {
  setDirection(direction: PerpsOrderForm['direction']): void;
  setOrderType(type: PerpsOrderForm['type']): void;
  setAmount(amount: string): void;
  /** Sets the size in coins, and its current value in dollars. */
  setCoins(coins: string, amount: string): void;
  setLeverage(leverage: number): void;
  commitLimitPrice(price: string): void;
  commitTriggerPrice(price: string): void;
  setTakeProfitPrice(price: string): void;
  setStopLossPrice(price: string): void;
  setReduceOnly(reduceOnly: boolean): void;
  /** The form of an order that is being sent is not saved, unless it is refused. */
  setSent(isSent: boolean): void;
  /** Resets the form for the next order. */
  startAnew(): void;
};

export type PerpsOrderContextValue = Setters & {
  orderForm: PerpsOrderForm;
  /** The account that opened the form. Its order is not for another one that is selected later. */
  trader: string;
  /** Pays for the order in place of the perps balance. */
  payToken?: OrderPayToken;
};

const FormContext = createContext<PerpsOrderContextValue | undefined>(undefined);
const FiguresContext = createContext<PerpsOrderFigures | undefined>(undefined);

export type PerpsOrderProviderProps = PerpsOrderFormStart & {
  payToken?: OrderPayToken;
  defaultSzDecimals?: number;
  defaultMaxLeverage?: number;
  children: ReactNode;
};

/** Holds the order form. Unsent input is kept for some minutes after the screen is closed. */
export function PerpsOrderProvider({
  children,
  payToken,
  defaultSzDecimals,
  defaultMaxLeverage,
  ...start
}: PerpsOrderProviderProps) {
  const [trader] = useState(readTrader);
  const [orderForm, setForm] = useState(() => startOrderForm(start, trader));
  const isSent = useRef(false);
  const setters = useMemo<Setters>(() => {
    const set =
      <Field extends keyof PerpsOrderForm>(field: Field) =>
      (value: PerpsOrderForm[Field]) =>
        setForm((form) => (Object.is(form[field], value) ? form : { ...form, [field]: value }));
    return {
      setDirection: set('direction'),
      setOrderType: set('type'),
      setAmount: (amount) => setForm((form) => ({ ...form, amount, coins: '' })),
      setCoins: (coins, amount) => setForm((form) => ({ ...form, amount, coins })),
      setLeverage: set('leverage'),
      commitLimitPrice: set('limitPrice'),
      commitTriggerPrice: set('triggerPrice'),
      setTakeProfitPrice: set('takeProfitPrice'),
      setStopLossPrice: set('stopLossPrice'),
      setReduceOnly: set('reduceOnly'),
      setSent(isNowSent) {
        isSent.current = isNowSent;
      },
      startAnew() {
        isSent.current = false;
        setForm((form) => ({ ...form, ...EMPTY }));
      },
    };
  }, []);
  const keep = useEffectEvent(() => keepOrderForm(isSent.current ? { ...orderForm, ...EMPTY } : orderForm, trader));
  useEffect(() => () => keep(), []);

  const value = useMemo(() => ({ orderForm, trader, payToken, ...setters }), [orderForm, trader, payToken, setters]);
  const defaults = { szDecimals: defaultSzDecimals, maxLeverage: defaultMaxLeverage };
  return (
    <FormContext.Provider value={value}>
      <Figures
        form={orderForm}
        onLeverage={setters.setLeverage}
        effectiveAvailableBalance={payToken?.availableBalance}
        defaults={defaults}
      >
        {children}
      </Figures>
    </FormContext.Provider>
  );
}

const EMPTY = { amount: '', coins: '', limitPrice: '', triggerPrice: '', takeProfitPrice: '', stopLossPrice: '' };

/** Separate from the form, so that a price update only renders the components that use it. */
function Figures({
  form,
  onLeverage,
  effectiveAvailableBalance,
  defaults,
  children,
}: {
  form: PerpsOrderForm;
  onLeverage: (leverage: number) => void;
  /** The dollars that another payment token would provide. Replaces the perps balance. */
  effectiveAvailableBalance?: number;
  defaults: OrderDefaults;
  children: ReactNode;
}) {
  const figures = useOrderFigures(form, { effectiveAvailableBalance, defaults });
  const { leastLeverage, maxLeverage, isMarketKnown } = figures;
  const fitting = Math.max(leastLeverage, Math.min(form.leverage, maxLeverage));
  useEffect(() => {
    if (isMarketKnown && fitting !== form.leverage) onLeverage(fitting);
  }, [isMarketKnown, fitting, form.leverage, onLeverage]);
  return <FiguresContext.Provider value={figures}>{children}</FiguresContext.Provider>;
}

/** The order form and its setters. */
export function usePerpsOrderContext(): PerpsOrderContextValue {
  const context = useContext(FormContext);
  if (!context) throw new Error('usePerpsOrderContext must be used below a PerpsOrderProvider');
  return context;
}

/** The order's calculated figures, which change with the market. */
export function usePerpsOrderFigures(): PerpsOrderFigures {
  const figures = useContext(FiguresContext);
  if (!figures) throw new Error('usePerpsOrderFigures must be used below a PerpsOrderProvider');
  return figures;
}
