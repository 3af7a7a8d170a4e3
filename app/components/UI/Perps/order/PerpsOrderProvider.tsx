import { createContext, type ReactNode, useContext, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { keepOrderForm, type PerpsOrderForm, type PerpsOrderFormStart, startOrderForm } from './orderForm';
import { type OrderDefaults, type PerpsOrderFigures, useOrderFigures } from './useOrderFigures';

type Setters = {
  setDirection(direction: PerpsOrderForm['direction']): void;
  setOrderType(type: PerpsOrderForm['type']): void;
  setAmount(amount: string): void;
  /** Sets the size itself, and what it is worth at present. */
  setCoins(coins: string, amount: string): void;
  setLeverage(leverage: number): void;
  commitLimitPrice(price: string): void;
  commitTriggerPrice(price: string): void;
  setTakeProfitPrice(price: string): void;
  setStopLossPrice(price: string): void;
  setReduceOnly(reduceOnly: boolean): void;
  /** The order has been placed: nothing of it is kept for later. */
  forget(): void;
  /** Empties the form for the next order. */
  startAnew(): void;
};

export type PerpsOrderContextValue = Setters & { orderForm: PerpsOrderForm };

const FormContext = createContext<PerpsOrderContextValue | undefined>(undefined);
const FiguresContext = createContext<PerpsOrderFigures | undefined>(undefined);

export type PerpsOrderProviderProps = PerpsOrderFormStart & {
  /** What another token would bring, in dollars. It stands in the place of the perps balance. */
  effectiveAvailableBalance?: number;
  defaultSzDecimals?: number;
  defaultMaxLeverage?: number;
  children: ReactNode;
};

/** Holds one order that is being set up. What was typed outlives the screen by some minutes. */
export function PerpsOrderProvider({
  children,
  effectiveAvailableBalance,
  defaultSzDecimals,
  defaultMaxLeverage,
  ...start
}: PerpsOrderProviderProps) {
  const [orderForm, setForm] = useState(() => startOrderForm(start));
  const isForgotten = useRef(false);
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
      forget() {
        isForgotten.current = true;
      },
      startAnew() {
        isForgotten.current = false;
        setForm((form) => ({ ...form, ...EMPTY }));
      },
    };
  }, []);
  const keep = useEffectEvent(() => keepOrderForm(isForgotten.current ? { ...orderForm, ...EMPTY } : orderForm));
  useEffect(() => () => keep(), []);

  const value = useMemo(() => ({ orderForm, ...setters }), [orderForm, setters]);
  const defaults = { szDecimals: defaultSzDecimals, maxLeverage: defaultMaxLeverage };
  return (
    <FormContext.Provider value={value}>
      <Figures
        form={orderForm}
        onLeverage={setters.setLeverage}
        effectiveAvailableBalance={effectiveAvailableBalance}
        defaults={defaults}
      >
        {children}
      </Figures>
    </FormContext.Provider>
  );
}

const EMPTY = { amount: '', coins: '', limitPrice: '', triggerPrice: '', takeProfitPrice: '', stopLossPrice: '' };

/** Apart from the form: a price that moves draws only what shows it. */
function Figures({
  form,
  onLeverage,
  effectiveAvailableBalance,
  defaults,
  children,
}: {
  form: PerpsOrderForm;
  onLeverage: (leverage: number) => void;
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

/** The order form and what changes it. */
export function usePerpsOrderContext(): PerpsOrderContextValue {
  const context = useContext(FormContext);
  if (!context) throw new Error('usePerpsOrderContext must be used below a PerpsOrderProvider');
  return context;
}

/** What the order comes to. It changes with the market. */
export function usePerpsOrderFigures(): PerpsOrderFigures {
  const figures = useContext(FiguresContext);
  if (!figures) throw new Error('usePerpsOrderFigures must be used below a PerpsOrderProvider');
  return figures;
}
