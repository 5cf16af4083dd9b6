// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { drawSvg } from './pictures';

test.each(['"0 0 504.00 360.00"', "'0 0 504.00 360.00'"])(
  'a plot has its room before it is drawn: %s',
  (box) => expect(drawSvg(`<svg viewBox=${box}></svg>`)).toMatchObject({ width: 504, height: 360 }),
);
