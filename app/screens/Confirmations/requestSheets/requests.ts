import { Caip25EndowmentPermissionName } from '@nembra/caip25';
import {
  AmountSchema,
  type ApprovalRequest,
  ApprovalType,
  DecimalsSchema,
  type Hex,
  HexChainIdSchema,
  isValidHexAddress,
  type Json,
  LabelSchema,
} from '@nembra/primitives';
import * as v from 'valibot';

const AddressSchema = v.custom<Hex>((value) => typeof value === 'string' && isValidHexAddress(value));

const MOST_CODES = 9;

const MoxelConsentSchema = v.object({
  metadata: v.object({ id: v.string(), origin: v.string(), dappOrigin: v.string() }),
  moxelId: v.string(),
});
const MoxelDialogSchema = v.object({ id: v.string() });

const SheetRequestSchema = v.variant('type', [
  v.object({
    type: v.literal(ApprovalType.WatchAsset),
    requestData: v.object({
      asset: v.union([
        v.object({ address: AddressSchema, symbol: LabelSchema, decimals: DecimalsSchema }),
        v.object({ address: AddressSchema, tokenId: AmountSchema, name: v.optional(LabelSchema) }),
      ]),
      interactingAddress: v.optional(AddressSchema),
      chainId: v.optional(HexChainIdSchema),
    }),
  }),
  v.object({
    type: v.literal(ApprovalType.AddEthereumChain),
    requestData: v.object({
      chainId: HexChainIdSchema,
      chainName: LabelSchema,
      rpcUrl: v.string(),
      ticker: LabelSchema,
      blockExplorerUrl: v.nullish(v.string()),
    }),
  }),
  v.object({
    type: v.literal(ApprovalType.RequestPermissions),
    requestData: v.object({
      metadata: v.object({ id: v.string(), origin: v.string() }),
      // Strict: a permission that the sheet does not show must not be granted.
      permissions: v.strictObject({ [Caip25EndowmentPermissionName]: v.unknown() }),
    }),
  }),
  v.object({
    type: v.literal(ApprovalType.ConnectAccounts),
    requestData: v.object({
      pageMeta: v.object({
        url: v.string(),
        title: v.optional(v.string()),
        /** The id under which the app's permission is stored. */
        channelId: v.optional(v.string()),
        /** How the request arrived, for example through a scanned QR code. */
        origin: v.optional(v.string()),
        reconnect: v.optional(v.boolean()),
        apiVersion: v.optional(v.string()),
        /** One-time codes. The first is the one that the app shows. */
        otps: v.optional(v.pipe(v.array(v.union([v.string(), v.number()])), v.maxLength(MOST_CODES))),
        analytics: v.optional(
          v.record(
            v.string(),
            v.custom<Json>(() => true),
          ),
        ),
      }),
    }),
  }),
  v.object({
    type: v.picklist([
      ApprovalType.MoxelConnect,
      ApprovalType.MoxelInstall,
      ApprovalType.MoxelUpdate,
      ApprovalType.MoxelInstallResult,
    ]),
    requestData: MoxelConsentSchema,
  }),
  v.object({
    type: v.picklist([
      ApprovalType.MoxelDialogAlert,
      ApprovalType.MoxelDialogConfirmation,
      ApprovalType.MoxelDialogDefault,
    ]),
    requestData: MoxelDialogSchema,
  }),
  v.object({
    type: v.literal(ApprovalType.ShowNameMoxelAccount),
    requestData: v.object({ moxelSuggestedAccountName: v.nullish(v.string()) }),
  }),
  v.object({ type: v.literal(ApprovalType.SwitchEthereumChain), requestData: v.object({ chainId: HexChainIdSchema }) }),
]);

type SheetRequest = v.InferOutput<typeof SheetRequestSchema>;
export type RequestDataOf<Type> = Extract<SheetRequest, { type: Type }>['requestData'];

/** The unverified data that a remote app sends about itself when it reconnects. */
export type ReconnectingApp = RequestDataOf<typeof ApprovalType.ConnectAccounts>['pageMeta'];

/** Parses an approval that is answered in a sheet. Undefined for any other, and if its data cannot be shown. */
export function readSheetRequest(approval: ApprovalRequest | undefined): SheetRequest | undefined {
  const { success, output } = v.safeParse(SheetRequestSchema, approval);
  return success ? output : undefined;
}
