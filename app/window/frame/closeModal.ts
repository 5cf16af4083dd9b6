import { Modal } from 'bootstrap';

/** Hides the dialogs that are shown. */
export function closeModal() {
  for (const dialog of document.querySelectorAll('.modal.show')) Modal.getInstance(dialog)?.hide();
}
