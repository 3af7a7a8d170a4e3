import { providerErrors } from '@nembra/primitives';
import type * as v from 'valibot';
import { validateParams } from '../validateParams';
import type { MethodMessenger, MoxelMethodActions, MoxelMethodHandler, MoxelMethodHooks } from './types';

type Call<Params> = {
  /** The calling Moxel. */
  origin: string;
  params: Params;
  hooks: MoxelMethodHooks;
  messenger: MethodMessenger;
  signal?: AbortSignal;
};

type HandlerOptions<Schema extends v.GenericSchema> = {
  /** The caller needs at least one of these. */
  permissions?: readonly string[];
  /** The error message for a caller without permission; there is a default. */
  refusal?: string;
  /** Throws when the caller may not use the method. */
  checkCaller?(call: { origin: string; messenger: MethodMessenger }): void;
  /** Called with the first request: building a schema takes longer than the whole handler. */
  getSchema?(): Schema;
  /** The prefix of the error message for an invalid parameter. */
  complaint?: string;
  hookNames?: readonly (keyof MoxelMethodHooks)[];
  actionNames: readonly MoxelMethodActions['type'][];
  run(call: Call<v.InferOutput<Schema>>): unknown;
};

/** Creates a method that checks the caller and then the parameters, and returns the result of `run`. */
export function createHandler<Schema extends v.GenericSchema>({
  permissions,
  refusal,
  checkCaller,
  getSchema,
  complaint,
  hookNames = [],
  actionNames,
  run,
}: HandlerOptions<Schema>): MoxelMethodHandler {
  return {
    hookNames: new Set(hookNames),
    actionNames: permissions ? ['PermissionController:hasPermission', ...actionNames] : actionNames,
    async implementation({ origin = '', params, signal }, response, _next, end, hooks, messenger) {
      const holds = (name: string) => messenger.call('PermissionController:hasPermission', origin, name);
      if (permissions && !permissions.some(holds)) {
        end(providerErrors.unauthorized(refusal ? { message: refusal } : {}));
        return;
      }
      checkCaller?.({ origin, messenger });
      const input = (getSchema ? validateParams(getSchema(), params, complaint) : undefined) as v.InferOutput<Schema>;
      response.result = (await run({ origin, params: input, hooks, messenger, signal })) ?? null;
      end();
    },
  };
}
