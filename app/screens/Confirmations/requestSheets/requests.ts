import { type ApprovalRequest, ApprovalType, type Hex, isHex, isValidHexAddress } from '@nembra/primitives';
import * as v from 'valibot';

const AddressSchema = v.custom<Hex>((value) => typeof value === 'string' && isValidHexAddress(value));
const ChainIdSchema = v.custom<Hex>(isHex);

const SheetRequestSchema = v.variant('type', [
  v.object({
    type: v.literal(ApprovalType.WatchAsset),
    requestData: v.object({
      asset: v.object({
        address: AddressSchema,
        symbol: v.string(),
        decimals: v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(255)),
      }),
      interactingAddress: v.optional(AddressSchema),
      chainId: v.optional(ChainIdSchema),
    }),
  }),
  v.object({
    type: v.literal(ApprovalType.AddEthereumChain),
    requestData: v.object({ chainId: ChainIdSchema, chainName: v.string(), rpcUrl: v.string(), ticker: v.string() }),
  }),
  v.object({ type: v.literal(ApprovalType.SwitchEthereumChain), requestData: v.object({ chainId: ChainIdSchema }) }),
]);

type SheetRequest = v.InferOutput<typeof SheetRequestSchema>;
export type RequestDataOf<Type> = Extract<SheetRequest, { type: Type }>['requestData'];

/** An approval that is answered in a sheet; nothing for any other, and for one whose data cannot be shown. */
export function readSheetRequest(approval: ApprovalRequest | undefined): SheetRequest | undefined {
  const { success, output } = v.safeParse(SheetRequestSchema, approval);
  return success ? output : undefined;
}
