import { Session } from 'node:inspector';
import { SCRIPT_NAME } from './AndroidBundle';

/**
 * Counts each call of a function of the Android script from now on, until the returned function is asked for the sum. It is
 * the same at every run and on every machine.
 */
export function countCalls(): () => number {
  const session = new Session();
  session.connect();
  session.post('Profiler.enable');
  session.post('Profiler.startPreciseCoverage', { callCount: true, detailed: false });
  const takeCalls = () => {
    let calls = 0;
    // The answer comes at once.
    session.post('Profiler.takePreciseCoverage', (_, { result }) => {
      const scripts = result.filter(({ url }) => url === SCRIPT_NAME);
      for (const { ranges } of scripts.flatMap(({ functions }) => functions)) calls += ranges[0]?.count ?? 0;
    });
    return calls;
  };
  // What an earlier phone has called is forgotten.
  takeCalls();
  return () => {
    const calls = takeCalls();
    session.disconnect();
    return calls;
  };
}
