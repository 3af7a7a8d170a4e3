import * as v from 'valibot';

/**
 * The texts that the auth key signs. Each names its purpose and node, so that a signature cannot be reused for
 * another.
 */
export const signedText = {
  /** Proves to a node that the password of this attempt was right. */
  proof: (node: number, attempt: string) => `nembra:key-node:${node}:proof:${attempt}`,
  /** Tells a node that the owner of the present key wants to store this share for a new key. */
  share: (node: number, authPubKey: string, share: string) => `nembra:key-node:${node}:share:${authPubKey}:${share}`,
  /** Signs the text of a whole request to the store. */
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

/** The key of the previous password, encrypted with the key of the next one. */
export const LinkSchema = v.object({ auth_pub_key: PublicKeySchema, sealed: hexText });
/** Newest first. */
export const LinksSchema = v.object({ links: v.array(LinkSchema) });

export const KeyReplacementSchema = v.object({
  /** The index of the replaced key. */
  key_index: KeyIndexSchema,
  auth_pub_key: PublicKeySchema,
  items: v.array(ItemSchema),
  link: LinkSchema,
});
