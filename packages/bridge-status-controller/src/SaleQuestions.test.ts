import { learnTimeFrom, sendRequest } from '@nembra/controller-host';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { SaleQuestions } from './SaleQuestions';

const MINUTE_MS = 60_000;
const RIGHT = Date.parse('2026-05-01T12:00:00Z');
const sale = { account: '0x1', assetId: 'eip155:1/slip44:60', amount: 5n };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it.each([{ fastMinutes: 20 }, { fastMinutes: -20 }])(
  'knows when quotes were first shown, though a clock that is $fastMinutes minutes fast is corrected only by their answer',
  async ({ fastMinutes }) => {
    vi.setSystemTime(RIGHT + fastMinutes * MINUTE_MS);
    const startedAt = Date.now();
    onTestFinished(learnTimeFrom({ backEnds: ['https://own.example'], steadyNow: () => Date.now() - startedAt }));
    const questions = new SaleQuestions();
    questions.note(sale);
    const fetchFunction = async () => new Response(null, { headers: { date: new Date(RIGHT).toUTCString() } });
    await sendRequest('https://own.example/quotes', { fetchFunction, method: 'POST' });
    vi.advanceTimersByTime(MINUTE_MS);
    expect(Math.abs(questions.getStart(sale) - RIGHT)).toBeLessThan(2_000);
  },
);
