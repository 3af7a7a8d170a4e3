import { useState } from 'react';
import { useLatestSourceBalance } from '../market/BridgeMarketView';
import { BridgeQuoteDataProvider } from '../quote/BridgeQuoteDataProvider';
import { OrderTabFrame } from './OrderTabFrame';
import { RecurringScheduleFields } from './RecurringScheduleFields';
import { DEFAULT_SCHEDULE } from './schedule';

export function BridgeRecurringBuyView() {
  const latestSourceBalance = useLatestSourceBalance();
  const [schedule, setSchedule] = useState(DEFAULT_SCHEDULE);
  return (
    <BridgeQuoteDataProvider latestSourceAtomicBalance={latestSourceBalance?.atomicBalance}>
      <OrderTabFrame latestSourceBalance={latestSourceBalance}>
        <RecurringScheduleFields schedule={schedule} onChange={setSchedule} />
      </OrderTabFrame>
    </BridgeQuoteDataProvider>
  );
}
