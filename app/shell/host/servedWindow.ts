import type { Frame, Screen } from './screen';

const nothing = async () => {};

/** A window without a display: the person opens its address in a browser, perhaps on another machine. */
export const servedWindow: Screen = {
  async open({ name, openAddress, closed }): Promise<Frame> {
    console.log(`${name} is ready at ${openAddress}`);
    return {
      show: async () => openAddress,
      maximise: nothing,
      toggleMaximised: nothing,
      minimise: nothing,
      close: async () => closed(),
      pageLeft: closed,
    };
  },
  end: nothing,
};
