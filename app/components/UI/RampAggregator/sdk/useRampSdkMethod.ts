import type { RegionsService } from '@nembra/on-ramp-sdk';
import { toErrorMessage } from '@nembra/primitives';
import { useCallback, useEffect, useRef, useState } from 'react';
import { SDK } from '~/core/Ramps';

type Methods = {
  [Name in keyof RegionsService]: RegionsService[Name] extends (...given: never[]) => Promise<unknown> ? Name : never;
}[keyof RegionsService];
type Call<Name extends Methods> = Extract<RegionsService[Name], (...given: never[]) => Promise<unknown>>;

type MaybeUnknown<Given extends unknown[]> = { [Index in keyof Given]: Given[Index] | undefined };

type Options<Name extends Methods> = {
  method: Name;
  /** False if only `query` sends requests. */
  onMount?: boolean;
};

export type SdkAnswer<Data> = { data: Data | null; isFetching: boolean; error: string | null };

/**
 * Calls a method of the aggregator's regions service, and again when the arguments change or `query` is called. It
 * waits while an argument is undefined. Only the latest call sets the result.
 */
export function useRampSdkMethod<Name extends Methods>(
  given: Name | Options<Name>,
  ...args: MaybeUnknown<Parameters<Call<Name>>>
): [SdkAnswer<Awaited<ReturnType<Call<Name>>>>, () => Promise<void>] {
  type Data = Awaited<ReturnType<Call<Name>>>;
  const { method, onMount = true } = typeof given === 'object' ? given : { method: given };
  const isKnown = args.every((argument) => argument !== undefined);
  const key = JSON.stringify(args);
  const [answer, setAnswer] = useState<SdkAnswer<Data>>({ data: null, isFetching: onMount && isKnown, error: null });
  const newest = useRef(0);

  const query = useCallback(async () => {
    const turn = ++newest.current;
    const answerIfNewest = (next: SdkAnswer<Data>) => turn === newest.current && setAnswer(next);
    if (!isKnown) {
      answerIfNewest({ data: null, isFetching: false, error: null });
      return;
    }
    setAnswer(({ data }) => ({ data, isFetching: true, error: null }));
    try {
      const regions = await SDK.regions();
      const call = regions[method] as unknown as (...parameters: unknown[]) => Promise<Data>;
      answerIfNewest({ data: await call.apply(regions, JSON.parse(key)), isFetching: false, error: null });
    } catch (error) {
      answerIfNewest({ data: null, isFetching: false, error: toErrorMessage(error) });
    }
  }, [method, key, isKnown]);

  useEffect(() => {
    if (onMount) void query();
    return () => {
      newest.current++;
    };
  }, [query, onMount]);
  return [answer, query];
}
