import { ComponentOrElementStruct, InterfaceContextStruct } from '@nembra/moxel-content';
import { AuxiliaryFileEncoding } from '@nembra/moxel-utils';
import * as v from 'valibot';
import { CronjobRequestSchema } from '../permissionValues';
import { DurationSchema, JsonSchema, TextSchema } from '../values';

const context = v.exactOptional(InterfaceContextStruct);

export type TrackableError = { message: string; name: string; stack?: string; cause?: TrackableError };
const TrackableErrorSchema: v.GenericSchema<unknown, TrackableError> = v.strictObject({
  message: v.string(),
  name: v.string(),
  stack: v.exactOptional(v.string()),
  cause: v.exactOptional(v.lazy(() => TrackableErrorSchema)),
});

const DateSchema = v.pipe(
  v.string(),
  v.check((text) => DATE.test(text) && !Number.isNaN(Date.parse(text)), 'Not a valid ISO 8601 date'),
);
const DATE = /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d(\.\d{1,9})?)?(Z|[+-]\d\d:\d\d)$/;
const byDate = v.strictObject({ date: DateSchema, request: CronjobRequestSchema });
const byDuration = v.strictObject({ duration: DurationSchema, request: CronjobRequestSchema });

export const methodSchemas = {
  clearState: v.strictObject({ encrypted: v.exactOptional(v.boolean(), true) }),
  getFile: v.strictObject({
    path: TextSchema,
    encoding: v.exactOptional(v.picklist(Object.values(AuxiliaryFileEncoding)), AuxiliaryFileEncoding.Base64),
  }),
  createInterface: v.strictObject({ ui: ComponentOrElementStruct, context }),
  updateInterface: v.strictObject({ id: v.string(), ui: ComponentOrElementStruct, context }),
  resolveInterface: v.strictObject({ id: v.string(), value: JsonSchema }),
  /** Parameters with a `date` are read by its schema, all others as a duration. */
  scheduleBackgroundEvent: v.lazy(
    (params): v.GenericSchema<unknown, ScheduledEvent> => (Object.hasOwn(Object(params), 'date') ? byDate : byDuration),
  ),
  byId: v.strictObject({ id: v.string() }),
  trackError: v.strictObject({ error: TrackableErrorSchema }),
  openWebSocket: v.strictObject({
    url: v.pipe(
      v.string(),
      v.check((url) => URL.canParse(url) && /^wss?:$/.test(new URL(url).protocol), 'Not an address of a socket'),
    ),
    protocols: v.exactOptional(v.array(v.string())),
  }),
  sendWebSocketMessage: v.strictObject({
    id: v.string(),
    message: v.union([v.string(), v.array(v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(255)))]),
  }),
};

type ScheduledEvent = { request: v.InferOutput<typeof CronjobRequestSchema> } & (
  | { date: string; duration?: undefined }
  | { duration: string; date?: undefined }
);
