/*
 * Tests that package logs reach the console once showDebugLogs has set a sink, with secrets
 * masked.
 */
import { createModuleLogger, createProjectLogger, setDebugLogSink } from '@nembra/controller-host';
import { afterEach, expect, it, vi } from 'vitest';
import { showDebugLogs } from './DevLogger';

// The sink outlives a test unless it is removed.
afterEach(() => setDebugLogSink(undefined));

it('shows developers what the packages log, without secrets', () => {
  const debug = vi.spyOn(console, 'debug').mockReturnValue();
  const log = createModuleLogger(createProjectLogger('backup'), 'tokens');
  // No sink is set yet, so this line must not appear below.
  log('before');
  showDebugLogs();
  log('The tokens were renewed', { password: 'open sesame', count: 2 });
  expect(debug.mock.calls).toEqual([
    ['backup:tokens: The tokens were renewed', { password: expect.not.stringContaining('sesame'), count: 2 }],
  ]);
});
