import * as v from 'valibot';

/** What the auth key signs, so that no signature serves for anything else, nor for another node. */
export const signedText = {
  /** For a node: the password of this attempt was right. */
  proof: (node: number, attempt: string) => `nembra:key-node:${node}:proof:${attempt}`,
  /** For a node: the owner of the present key wants this share kept for a new one. */
  share: (node: number, authPubKey: string, share: string) => `nembra:key-node:${node}:share:${authPubKey}:${share}`,
  /** For the store, with the text of the whole request. */
  request: (action: StoreAction, request: string) => `nembra:backup-store:${action}:${request}`,
};

export type StoreAction = 'add-item' | 'list-items' | 'list-links' | 'replace-key';

const hexText = v.pipe(v.string(), v.regex(/^([0-9a-f]{2})+$/), v.maxLength(200_000));
export const PublicKeySchema = v.pipe(v.string(), v.regex(/^0[23][0-9a-f]{64}$/));
const KeyIndexSchema = v.pipe(v.number(), v.safeInteger(), v.minValue(1));
const SecondsSchema = v.pipe(v.number(), v.finite(), v.minValue(0), v.maxValue(86_400));

export const SessionSchema = v.object({
  token: v.pipe(v.string(), v.nonEmpty(), v.maxLength(4000)),
  expires_in: SecondsSchema,
  is_new_user: v.boolean(),
});
export const KeySchema = v.object({ auth_pub_key: PublicKeySchema, key_index: KeyIndexSchema });
export const EvaluationSchema = v.object({
  ...KeySchema.entries,
  evaluated: PublicKeySchema,
  attempt: v.pipe(v.string(), v.maxLength(100)),
});
export const WaitSchema = v.object({ wait_seconds: SecondsSchema });

/** An encrypted secret. */
export const ItemSchema = v.object({
  id: v.pipe(v.string(), v.regex(/^[0-9a-f]{32}$/)),
  data: hexText,
  data_type: v.optional(v.pipe(v.string(), v.maxLength(50))),
  version: v.pipe(v.string(), v.maxLength(20)),
});
export type Item = v.InferOutput<typeof ItemSchema>;
export const StoredItemsSchema = v.object({
  items: v.array(v.object({ ...ItemSchema.entries, created_at: v.pipe(v.string(), v.maxLength(40)) })),
});

/** The key of a password before, and what opens it with the one after. */
export const LinkSchema = v.object({ auth_pub_key: PublicKeySchema, sealed: hexText });
/** The newest first. */
export const LinksSchema = v.object({ links: v.array(LinkSchema) });

export const KeyReplacementSchema = v.object({
  /** The key that is replaced. */
  key_index: KeyIndexSchema,
  auth_pub_key: PublicKeySchema,
  items: v.array(ItemSchema),
  link: LinkSchema,
});
