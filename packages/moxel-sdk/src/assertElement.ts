/*
 * Checks that an untrusted value is an element tree that can be drawn, using the tables of
 * `elementKinds.ts`. `findFault` checks one element and passes its children to
 * `findChildrenFault`, which counts them and calls `findFault` for each, one level deeper. The
 * first fault found travels back up as a text, and undefined means that there is none. Only
 * `assertElement` and `makeElementDev` throw.
 */
import { isObject } from '@nembra/primitives';
import * as v from 'valibot';
import {
  CHILD_RULES,
  type ChildRule,
  ELEMENT_PROPS,
  type ElementKind,
  HELD_ELEMENTS,
  isElementKind,
  mayHold,
} from './elementKinds';
import { type ElementProps, type MoxelElement, makeElement } from './elements';
import { flattenNodes } from './getElementChildren';

/** Enough for any screen, and still fast to lay out on a phone. */
export const MAX_ELEMENT_DEPTH = 32;

/**
 * Exactly one element and no bare text. It serves for a whole interface and for the content of a
 * container.
 */
const ROOT: ChildRule = { kinds: 'any', least: 1, most: 1 };

/** Like `makeElement`, but throws at once if the element is malformed. */
export function makeElementDev<Kind extends ElementKind>(
  kind: Kind,
  props: ElementProps<Kind>,
  key: string | null = null,
): MoxelElement<Kind> {
  const element = makeElement(kind, props, key);
  assertElement(element);
  return element;
}

export function assertElement(value: unknown): asserts value is MoxelElement {
  const fault = findElementFault(value);
  if (fault) throw new Error(`Invalid Moxel UI element: ${fault}`);
}

/** Describes the first fault in an element or its children; undefined if it can be drawn. */
export function findElementFault(value: unknown, { isRoot = false } = {}): string | undefined {
  // A container must skip the child rules here, because `mayHold` refuses it under 'any'. This
  // makes the root the only place in an interface where it can stand.
  if (isRoot && isObject(value) && value.type === 'Container') return findFault(value, 0);
  if (isRoot) return findChildrenFault({ nodes: value, rule: ROOT, parent: 'the interface', depth: 0 });
  return findFault(value, 0);
}

function findFault(value: unknown, depth: number): string | undefined {
  if (!isObject(value) || Array.isArray(value)) return 'An element must be a record.';
  const { type, props, key } = value;
  if (!isElementKind(type)) return `There is no element "${shorten(type)}".`;
  if (!isObject(props) || Array.isArray(props)) return `"${type}" has no properties.`;
  if (key !== undefined && key !== null && typeof key !== 'string') return `The key of "${type}" must be a text.`;
  // Bounds the recursion. Depths 0 to 31 pass; a root other than a container starts at 1, just
  // like the content of a container.
  if (depth >= MAX_ELEMENT_DEPTH) return `Elements may be nested ${MAX_ELEMENT_DEPTH} deep at most.`;

  // `v.object` passes over props that it does not know, so `children` and a held prop such as
  // `title` raise no issue here and get their own checks below.
  const { issues } = v.safeParse(v.object(ELEMENT_PROPS[type]), props, { abortEarly: true });
  if (issues) return `"${v.getDotPath(issues[0])}" of "${type}": ${issues[0].message}`;

  const held = HELD_ELEMENTS[type];
  const heldFault =
    held && findChildrenFault({ nodes: props[held.prop], rule: held.rule, parent: `${type}.${held.prop}`, depth });
  if (heldFault) return heldFault;

  const rule = CHILD_RULES[type];
  // Only undefined counts as no children: a `Divider` with `children: null` is refused.
  if (!rule) return props.children === undefined ? undefined : `"${type}" has no children.`;
  if (type === 'Container') return findContainerFault(props.children, depth);
  return findChildrenFault({ nodes: props.children, rule, parent: type, depth });
}

/** A container has the content, optionally followed by a footer. */
function findContainerFault(children: unknown, depth: number): string | undefined {
  const [content, footer, ...rest] = flattenNodes(children);
  if (rest.length > 0) return '"Container" has two children at most.';
  // A footer that is a text gets past this line, but `findFault` below refuses it as not being a
  // record.
  if (isObject(footer) && footer.type !== 'Footer') return 'The second child of "Container" must be a "Footer".';
  const place = { rule: ROOT, parent: 'Container', depth };
  return (
    findChildrenFault({ ...place, nodes: content }) ?? (footer === undefined ? undefined : findFault(footer, depth + 1))
  );
}

/**
 * Applies one rule to a list of nodes, which come from `children`, from a held prop or from the
 * root. `parent` only serves to word the fault, as in "Card.title".
 */
function findChildrenFault(place: {
  nodes: unknown;
  rule: ChildRule;
  parent: string;
  depth: number;
}): string | undefined {
  const { rule, parent, depth } = place;
  const children = flattenNodes(place.nodes);
  if (children.length < (rule.least ?? 0)) return `"${parent}" lacks a child.`;
  if (children.length > (rule.most ?? Number.POSITIVE_INFINITY)) return `"${parent}" has too many children.`;
  for (const child of children) {
    if (typeof child === 'string') {
      if (!rule.holdsText) return `"${parent}" holds elements, not text.`;
      continue;
    }
    // Must come before `mayHold`: only after it is the child known to be a record with a valid
    // `type`, as the cast below claims. A fault deep inside a child is therefore reported before
    // its wrong place.
    const fault = findFault(child, depth + 1);
    if (fault) return fault;
    const { type } = child as MoxelElement;
    if (!mayHold(rule, type)) return `"${parent}" may not hold "${type}".`;
  }
  return undefined;
}

/**
 * Keeps a fault short whatever the input: a text is cut to 40 characters, and another value gives
 * only its type, such as "number".
 */
function shorten(value: unknown): string {
  return typeof value === 'string' ? value.slice(0, 40) : typeof value;
}
