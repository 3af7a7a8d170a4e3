import { useMemo, useRef } from 'react';
import { useComplianceGate } from '~/components/UI/Compliance';
import { createPerpsTrading, type PerpsTrading } from './perpsTrading';
import { type Gate, mayTradeHere, readTrader, showRegionNotice } from './tradeSteps';

/** The trading operations. Always the same object, and they continue after the screen has closed. */
export function usePerpsTrading(): PerpsTrading {
  const gate = useLatestGate();
  return useMemo(() => createPerpsTrading(gate), [gate]);
}

/**
 * Opens a form only if the user may trade, so that nobody fills in a form that cannot be sent. Does nothing if the
 * account is switched during the check.
 */
export function usePerpsTradeEntry(): (source: string, open: () => void) => Promise<void> {
  const gate = useLatestGate();
  return useMemo(
    () => async (source, open) => {
      const trader = readTrader();
      await gate(async () => {
        if (!(await mayTradeHere())) return showRegionNotice(source);
        if (readTrader() === trader) return open();
      });
    },
    [gate],
  );
}

function useLatestGate(): Gate {
  const { gate } = useComplianceGate();
  const latest = useRef(gate);
  latest.current = gate;
  return useMemo<Gate>(() => (action) => latest.current(action), []);
}
