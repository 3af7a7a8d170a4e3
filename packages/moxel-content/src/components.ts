/*
 * Defines and validates the older screen format, a tree of plain objects told apart by `type`. One
 * strict struct describes each kind, and the static types of the leaves are inferred from those
 * structs, so the two cannot drift apart. Panels are the only nodes that hold components of every
 * kind, which makes their struct recursive. `ComponentStruct` is the entry point: it limits the
 * nesting before it lets the recursive struct run.
 */
import { isObject, toChecksumAddress } from '@nembra/primitives';
import * as v from 'valibot';

// These values are part of the Moxel protocol: never change one.
export const NodeType = {
  Copyable: 'copyable',
  Divider: 'divider',
  Heading: 'heading',
  Panel: 'panel',
  Spinner: 'spinner',
  Text: 'text',
  Image: 'image',
  Row: 'row',
  Address: 'address',
  Button: 'button',
  Input: 'input',
  Form: 'form',
} as const;
export type NodeType = (typeof NodeType)[keyof typeof NodeType];

export const RowVariant = { Default: 'default', Critical: 'critical', Warning: 'warning' } as const;
export type RowVariant = (typeof RowVariant)[keyof typeof RowVariant];
export const ButtonVariant = { Primary: 'primary', Secondary: 'secondary' } as const;
export const ButtonType = { Button: 'button', Submit: 'submit' } as const;
export const InputType = { Text: 'text', Password: 'password', Number: 'number' } as const;

const text = v.string();
const texts = v.optional(text);

const CopyableStruct = v.strictObject({
  type: v.literal(NodeType.Copyable),
  value: text,
  sensitive: v.optional(v.boolean()),
});
const DividerStruct = v.strictObject({ type: v.literal(NodeType.Divider) });
const HeadingStruct = v.strictObject({ type: v.literal(NodeType.Heading), value: text });
const SpinnerStruct = v.strictObject({ type: v.literal(NodeType.Spinner) });
const TextStruct = v.strictObject({
  type: v.literal(NodeType.Text),
  value: text,
  markdown: v.optional(v.boolean()),
});
const ImageStruct = v.strictObject({ type: v.literal(NodeType.Image), value: text });
const AddressStruct = v.strictObject({
  type: v.literal(NodeType.Address),
  value: v.custom<`0x${string}`>(isChecksumAddress, 'Expected an address in checksum form'),
});
const ButtonStruct = v.strictObject({
  type: v.literal(NodeType.Button),
  value: text,
  variant: v.optional(v.enum(ButtonVariant)),
  buttonType: v.optional(v.enum(ButtonType)),
  name: texts,
});
const InputStruct = v.strictObject({
  type: v.literal(NodeType.Input),
  name: text,
  value: texts,
  inputType: v.optional(v.enum(InputType)),
  placeholder: texts,
  label: texts,
  error: texts,
});
/**
 * Only inputs and buttons are allowed inside, so forms cannot nest and cannot hold panels.
 */
const FormStruct = v.strictObject({
  type: v.literal(NodeType.Form),
  name: text,
  children: v.array(v.variant('type', [InputStruct, ButtonStruct])),
});
/**
 * The value is one of three kinds that have no children. The depth check relies on this, since it
 * follows `children` and never looks into `value`.
 */
const RowStruct = v.strictObject({
  type: v.literal(NodeType.Row),
  label: text,
  value: v.variant('type', [ImageStruct, TextStruct, AddressStruct]),
  variant: v.optional(v.enum(RowVariant)),
});

/**
 * A new kind must be added here to be both accepted by the parser and part of `Component`. The
 * panel is left out because it refers back to this list.
 */
const LEAVES = [
  CopyableStruct,
  DividerStruct,
  HeadingStruct,
  SpinnerStruct,
  TextStruct,
  ImageStruct,
  RowStruct,
  AddressStruct,
  ButtonStruct,
  InputStruct,
  FormStruct,
] as const;

type Leaf = v.InferOutput<(typeof LEAVES)[number]>;
export type Panel = { type: typeof NodeType.Panel; children: Component[] };
/** The older format of a Moxel's screen. */
export type Component = Leaf | Panel;

/**
 * The lazy getter lets this struct refer to `PanelStruct`, which is defined after it and itself
 * needs this one. The explicit type is needed because TypeScript cannot infer a type from such a
 * circle.
 */
const NodeStruct: v.GenericSchema<unknown, Component> = v.lazy(() => v.variant('type', [PanelStruct, ...LEAVES]));
const PanelStruct = v.strictObject({ type: v.literal(NodeType.Panel), children: v.array(NodeStruct) });

export const MAX_COMPONENT_DEPTH = 24;

/** The depth is checked first: validating a deeply nested component would overflow the stack. */
export const ComponentStruct: v.GenericSchema<unknown, Component> = v.pipe(
  v.unknown(),
  v.check((value) => !isDeeperThan(value, MAX_COMPONENT_DEPTH), 'The components are nested too deeply'),
  NodeStruct,
);

/**
 * Each object with a `children` array uses up one level, even when the array is empty. With 24
 * levels, 24 nested panels pass and may hold a leaf, while a 25th panel fails. The recursion stops
 * at level 0, so this check cannot overflow the stack itself.
 */
function isDeeperThan(value: unknown, levels: number): boolean {
  if (!isObject(value) || !Array.isArray(value.children)) return false;
  return levels === 0 || value.children.some((child) => isDeeperThan(child, levels - 1));
}

/**
 * The pattern comes first, so `toChecksumAddress` gets only complete addresses. An address whose
 * letters have the wrong case is refused, not corrected.
 */
function isChecksumAddress(value: unknown): boolean {
  return typeof value === 'string' && /^0x[\da-fA-F]{40}$/.test(value) && toChecksumAddress(value) === value;
}
