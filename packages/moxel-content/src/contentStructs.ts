/*
 * Validates what an interface shows and what it remembers. Content is either an element tree,
 * judged by `findElementFault`, or the older component format. State is a record from names to
 * input values, in which a form adds one more level. The exported types are inferred from the
 * structs, so a change to a struct changes them too.
 */
import { findElementFault, type MoxelElement } from '@nembra/moxel-sdk';
import { type CaipAccountId, isCaipAccountId, isCaipAssetType, isObject, type Json } from '@nembra/primitives';
import * as v from 'valibot';
import { type Component, ComponentStruct } from './components';

/** An element that can be the root of an interface. */
export const RootElementStruct: v.GenericSchema<unknown, MoxelElement> = v.pipe(
  v.unknown(),
  v.rawCheck(({ dataset, addIssue }) => {
    // The fault's text becomes the message of the issue, and the `custom` step after it is then
    // skipped.
    const fault = dataset.typed && findElementFault(dataset.value, { isRoot: true });
    if (fault) addIssue({ message: fault });
  }),
  v.custom<MoxelElement>(isObject),
);

/** An object without `props` is parsed as the older format. */
export const ComponentOrElementStruct: v.GenericSchema<unknown, Component | MoxelElement> = v.lazy((value) =>
  isObject(value) && !Object.hasOwn(value, 'props') ? ComponentStruct : RootElementStruct,
);

const CaipAccountIdStruct = v.custom<CaipAccountId>(isCaipAccountId);
const JsonStruct = v.custom<Json>((value) => value !== undefined && typeof value !== 'function');

export const InterfaceContextStruct = v.record(v.string(), JsonStruct);

const AccountSelectorStateStruct = v.strictObject({
  accountId: v.string(),
  addresses: v.array(CaipAccountIdStruct),
});
const AssetSelectorStateStruct = v.strictObject({
  asset: v.custom<`${string}:${string}/${string}:${string}`>(isCaipAssetType),
  name: v.string(),
  symbol: v.string(),
});
/** `contents` is Base64. */
const FileStateStruct = v.strictObject({
  name: v.string(),
  size: v.number(),
  contentType: v.string(),
  contents: v.string(),
});

/**
 * The object kinds are strict, so a form's record with other keys does not match one of them by
 * accident and lose those keys.
 */
export const StateStruct = v.union([
  AccountSelectorStateStruct,
  AssetSelectorStateStruct,
  FileStateStruct,
  v.string(),
  v.boolean(),
  CaipAccountIdStruct,
]);
export const FormStateStruct = v.record(v.string(), v.nullable(StateStruct));
/**
 * An entry is one input's value, a form's record or null. For example, `{ amount: '5', send: { to:
 * null } }` is valid: `amount` stands alone, and `send` matches no single value, so it is read as
 * a form.
 */
export const InterfaceStateStruct = v.record(v.string(), v.nullable(v.union([StateStruct, FormStateStruct])));

export type InterfaceContext = v.InferOutput<typeof InterfaceContextStruct>;
export type AccountSelectorState = v.InferOutput<typeof AccountSelectorStateStruct>;
export type AssetSelectorState = v.InferOutput<typeof AssetSelectorStateStruct>;
/** The value of one input. */
export type InputState = v.InferOutput<typeof StateStruct>;
export type FormState = v.InferOutput<typeof FormStateStruct>;
export type InterfaceState = v.InferOutput<typeof InterfaceStateStruct>;
