import { correctedNow } from '@nembra/controller-host';
import { useEffect } from 'react';
import { PerpsToastOptions, showPerpsToast } from '../trading/perpsToasts';
import { usePerpsStream } from './PerpsStreamProvider';

const FRESH_MS = 120_000;

/** Reports a liquidation that happens while the user is in the app. Earlier ones are only in the history. */
export function useLiquidationNotice(): void {
  const stream = usePerpsStream();
  useEffect(() => {
    const told = new Set<string>();
    let isFirst = true;
    return stream.fills.subscribe({
      throttleMs: 0,
      callback: (fills) => {
        if (stream.fills.getSnapshot() === null) return;
        const wasFirst = isFirst;
        isFirst = false;
        for (const { liquidation, orderId, startPosition, size, symbol, timestamp } of fills ?? []) {
          if (!liquidation || told.has(orderId)) continue;
          told.add(orderId);
          // After an account switch, the first fills are old ones of that account.
          if (wasFirst || correctedNow() - timestamp > FRESH_MS) continue;
          showPerpsToast(PerpsToastOptions.positionManagement.liquidated(startPosition || size, symbol));
        }
      },
    });
  }, [stream]);
}
