export const ContactsViewSelectorIDs = {
  ADD_BUTTON: 'contact-add-contact-button',
  CONTAINER: 'contacts-screen',
  HEADER: 'contacts-header',
  HEADER_BACK_BUTTON: 'back-arrow-button',
  NETWORK_BADGE: 'address-element-network-badge',
} as const;

export const AddContactViewSelectorsIDs = {
  ADD_BUTTON: 'add-contact-add-contact-button',
  ADDRESS_INPUT: 'add-contact-address-input',
  DELETE_BUTTON: 'add-contact-delete-contact-button',
  MEMO_INPUT: 'add-contact-memo-input',
  NAME_INPUT: 'add-contact-name-input',
  NETWORK_INPUT: 'add-contact-network-input',
  CONTAINER: 'add-contacts-screen',
  EDIT_BUTTON: 'edit-button',
  DELETE_CONFIRM_ACTION_SHEET_OPTION: 'action-sheet-option-0',
} as const;
