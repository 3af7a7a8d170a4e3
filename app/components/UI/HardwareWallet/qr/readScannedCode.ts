import { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import { toErrorMessage } from '@nembra/primitives';
import { QrRecordType, readDevice, readSignature } from '@nembra/qr-keyring';
import type { UniformResource, URDecoder } from '@nembra/uniform-resources';
import { bytesToHex } from '@noble/hashes/utils';
import { createQRHardwareScanError, type QRHardwareScanError, QRHardwareScanErrorType } from '~/core/HardwareWallets';

const ACCEPTED_TYPES: Record<QrScanRequestType, readonly string[]> = {
  [QrScanRequestType.PAIR]: [QrRecordType.Key, QrRecordType.Account],
  [QrScanRequestType.SIGN]: [QrRecordType.Signature],
};

/** Result of one scanned code: the progress in percent, and the complete data or an error. */
export type CodeReading = { progress?: number; resource?: UniformResource; error?: QRHardwareScanError };

export function readScannedCode(decoder: URDecoder, scanned: string, purpose: QrScanRequestType): CodeReading {
  const fail = (
    errorType: QRHardwareScanErrorType,
    details: { technicalMessage?: string; receivedUrType?: string } = {},
  ) => createQRHardwareScanError({ errorType, purpose, isUrFormat, ...details });
  const text = scanned.trim();
  const isUrFormat = text.toLowerCase().startsWith('ur:');
  if (!isUrFormat) return { error: fail(QRHardwareScanErrorType.NonURQrScanned) };
  try {
    decoder.receivePart(text);
    const progress = Math.ceil(decoder.getProgress() * 100);
    if (decoder.isError()) {
      return {
        progress,
        error: fail(QRHardwareScanErrorType.URDecodeError, { technicalMessage: decoder.resultError() }),
      };
    }
    if (!decoder.isSuccess()) return { progress };
    const resource = decoder.resultUR();
    if (!ACCEPTED_TYPES[purpose].includes(resource.type)) {
      return { progress, error: fail(QRHardwareScanErrorType.WrongURType, { receivedUrType: resource.type }) };
    }
    // Check the data here: passing unreadable data to the keyring would end its request, and the user's transaction
    // with it.
    const record = { type: resource.type, cbor: bytesToHex(resource.cbor) };
    if (purpose === QrScanRequestType.PAIR) readDevice(record);
    else readSignature(record);
    return { progress, resource };
  } catch (error) {
    const technicalMessage = toErrorMessage(error);
    return { error: fail(QRHardwareScanErrorType.ScanException, { technicalMessage }) };
  }
}
