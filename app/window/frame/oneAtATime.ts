/** Leaves out what is asked for while the same goes on: someone has clicked twice. */
export function oneAtATime(act: () => unknown): () => Promise<void> {
  let busy = false;
  return async () => {
    if (busy) return;
    busy = true;
    try {
      await act();
    } finally {
      busy = false;
    }
  };
}
