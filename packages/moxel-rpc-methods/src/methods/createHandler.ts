import { providerErrors } from '@nembra/primitives';
import type * as v from 'valibot';
import { validateParams } from '../validateParams';
import type { MethodMessenger, MoxelMethodActions, MoxelMethodHandler, MoxelMethodHooks } from './types';

type Call<Params> = {
  /** The Moxel that asks. */
  origin: string;
  params: Params;
  hooks: MoxelMethodHooks;
  messenger: MethodMessenger;
  signal?: AbortSignal;
};

type HandlerOptions<Schema extends v.GenericSchema> = {
  /** The caller needs one of these. */
  permissions?: readonly string[];
  /** What it hears without; a standard text when absent. */
  refusal?: string;
  /** Fails for a caller that may not know the method. */
  checkCaller?(call: { origin: string; messenger: MethodMessenger }): void;
  /** Read when the method is first called: a schema costs more than the whole handler. */
  getSchema?(): Schema;
  /** Stands before the fault of a parameter. */
  complaint?: string;
  hookNames?: readonly (keyof MoxelMethodHooks)[];
  actionNames: readonly MoxelMethodActions['type'][];
  run(call: Call<v.InferOutput<Schema>>): unknown;
};

/** A method that checks who calls, then the parameters, and answers with what `run` gives. */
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
