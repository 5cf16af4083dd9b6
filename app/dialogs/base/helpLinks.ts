import type { DialogConfig } from '../../controls/control';
import { type LabelOptions, markdownVar } from '../../controls/labels';
import { Help } from '../help/gettingStarted';
import { SixSigmaOverview } from '../sixSigma/SixSigmaOverview';
import { construct } from './construct';
import type { Definition } from './define';

/** A control that shows what a dialog of the program's help says. */
const helpOf = (definition: Definition) =>
  class extends markdownVar {
    constructor(config: DialogConfig, options: LabelOptions = {}) {
      const [shown] = Object.values(construct(definition).objects);
      super(config, { ...options, label: shown?.el.options.label });
    }
  };

export const labelHelp = helpOf(Help);
export const labelHelpSixSigma = helpOf(SixSigmaOverview);
