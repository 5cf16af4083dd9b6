/** Leaves out what is asked for while the same goes on: someone has clicked twice. */
export function oneAtATime<Given extends unknown[]>(act: (...given: Given) => unknown) {
  let busy = false;
  return async (...given: Given): Promise<void> => {
    if (busy) return;
    busy = true;
    try {
      await act(...given);
    } finally {
      busy = false;
    }
  };
}
