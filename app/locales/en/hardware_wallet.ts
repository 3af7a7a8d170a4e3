export const hardwareWalletTexts = {
  device: 'device',
  error: {
    something_went_wrong: 'Something went wrong',
    unknown_message:
      'Your {{device}} could not finish this. Nothing was sent. Unlock it, open its Ethereum app and try again.',
    rejected: 'Refused on your {{device}}',
    rejected_message: 'You refused the request on your {{device}}. Nothing was sent.',
    cancelled: 'Cancelled',
    cancelled_message: 'You cancelled the request. Nothing was sent.',
    pending: 'An earlier request is open',
    pending_message: 'Your {{device}} still shows an earlier request. Refuse it there, then try again.',
    disconnected: 'Your {{device}} went away',
    disconnected_message:
      'The connection ended before it signed. Bring your {{device}} closer, unlock it and try again.',
    unresponsive: "Your {{device}} doesn't answer",
    unresponsive_message: 'Make sure that it is on, unlocked and near this phone, then try again.',
    not_found: 'No {{device}} found',
    not_found_message: 'Turn on your {{device}}, unlock it, switch on its Bluetooth and hold it near this phone.',
    mismatch: 'Another device is connected',
    mismatch_message: 'This account does not belong to the connected device. Choose the {{device}} that holds it.',
    invalid_request: "Your {{device}} can't read this request",
    invalid_request_message:
      'It did not accept the data, so nothing was signed. An update of its Ethereum app may help.',
    app_closed: 'Open the Ethereum app',
    app_closed_message: 'Open the Ethereum app on your {{device}}, then try again.',
    blind_signing: 'Blind signing is off',
    blind_signing_message:
      'Your {{device}} can only show parts of this request. To sign it anyway, allow blind signing in the settings of its Ethereum app, then try again.',
    only_v4: "Your {{device}} can't sign this message",
    only_v4_message: 'The site asks in an old form that your {{device}} does not sign. Use another account for it.',
    app_missing: 'The Ethereum app is missing',
    app_missing_message: 'Install the Ethereum app on your {{device}} with the app of its maker, then try again.',
    locked: 'Your {{device}} is locked',
    locked_message: 'Unlock it with its PIN, then try again.',
    connection_failed: "Can't connect to your {{device}}",
    connection_failed_message:
      'Keep it unlocked and near this phone. If it still fails, remove it in the Bluetooth settings of your phone and pair it again.',
    bluetooth_off: 'Bluetooth is off',
    bluetooth_off_message: 'Turn on Bluetooth to reach your {{device}}, then try again.',
    bluetooth_denied: 'Allow nearby devices',
    bluetooth_denied_message:
      'Vornel needs this permission to reach your {{device}} over Bluetooth. Allow it in the settings of your phone.',
    camera_denied: 'Allow the camera',
    camera_denied_message:
      'Vornel needs the camera to read the codes of your device. Allow it in the settings of your phone.',
    qr_scan: "That isn't the right code",
    qr_scan_message: 'Scan the code that your device shows for this request.',
  },
} as const;
