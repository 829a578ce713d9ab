import { getElementComponent } from "./element-component.tsx";
import { borderPlugin } from "./plugins/border.ts";
import { backgroundColorPlugin } from "./plugins/color.ts";
import { boxShadowPlugin } from "./plugins/decoration.ts";
import { fontPlugin } from "./plugins/font.ts";
import { hoverablePlugin } from "./plugins/hoverable.tsx";
import { noPointerEventsPlugin } from "./plugins/pointer.ts";
import { absolutePlugin, relativePlugin } from "./plugins/position.ts";
import { paddingPlugin } from "./plugins/spacing.ts";

/** The element for what the plugins of all other elements show. */
export const StyledDiv = getElementComponent("div", [
  paddingPlugin,
  boxShadowPlugin,
  borderPlugin,
  fontPlugin,
  backgroundColorPlugin,
  noPointerEventsPlugin,
  relativePlugin,
  absolutePlugin,
  hoverablePlugin,
]);
