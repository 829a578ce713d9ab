import { anchorPlugin } from "./plugins/anchor.tsx";
import { areaContentPlugin, areaPlugin } from "./plugins/area.ts";
import { borderPlugin } from "./plugins/border.ts";
import { clickPlugin } from "./plugins/click.ts";
import { backgroundColorPlugin, colorPlugin } from "./plugins/color.ts";
import {
  boxShadowPlugin,
  fadedPlugin,
  gradientPlugin,
  grayscalePlugin,
  tintPlugin,
  transitionPlugin,
} from "./plugins/decoration.ts";
import { heightPlugin, sizePlugin, widthPlugin } from "./plugins/dimensions.ts";
import { draggablePlugin, droppablePlugin } from "./plugins/drag-and-drop.ts";
import { dropDownMenuPlugin } from "./plugins/drop-down-menu.tsx";
import { enabledPlugin } from "./plugins/enabled.ts";
import { flexPlugin } from "./plugins/flex.ts";
import { flexChildPlugin } from "./plugins/flex-child.ts";
import { floatingPlugin } from "./plugins/floating.tsx";
import { focusablePlugin } from "./plugins/focusable.tsx";
import { fontPlugin } from "./plugins/font.ts";
import { gridPlugin } from "./plugins/grid.ts";
import { hoverableByDraggingPlugin, hoverablePlugin } from "./plugins/hoverable.tsx";
import { interactivePlugin } from "./plugins/interactive.ts";
import { outlinePlugin } from "./plugins/outline.ts";
import { ignoredByOutsideClicksPlugin, outsideClickPlugin } from "./plugins/outside-click.ts";
import { overflowPlugin } from "./plugins/overflow.ts";
import { cursorPlugin, noPointerEventsPlugin } from "./plugins/pointer.ts";
import { popoverPlugin } from "./plugins/popover.tsx";
import {
  absolutePlugin,
  offsetChildrenPlugin,
  offsetPlugin,
  relativePlugin,
} from "./plugins/position.ts";
import { marginPlugin, paddingPlugin } from "./plugins/spacing.ts";
import {
  defaultTextSelectablePlugin,
  textAlignPlugin,
  textSelectablePlugin,
} from "./plugins/text.ts";
import { tooltipPlugin } from "./plugins/tooltip.tsx";
import {
  blockPlugin,
  displayContentsPlugin,
  hiddenPlugin,
  invisibleBackdropPlugin,
  visuallyHiddenPlugin,
} from "./plugins/visibility.ts";

// A plugin that sets props of another one stands before it. Of the wrappers that plugins put around an
// element, the last is outermost.

/** The plugins of elements that can be clicked. They stand before all others. */
export const buttonPlugins = [
  dropDownMenuPlugin,
  popoverPlugin,
  enabledPlugin,
  clickPlugin,
] as const;

export const clickablePlugins = [
  dropDownMenuPlugin,
  popoverPlugin,
  enabledPlugin,
  defaultTextSelectablePlugin,
  clickPlugin,
] as const;

/** The plugins of elements that take input. */
export const inputPlugins = [enabledPlugin] as const;

/** The plugins of all elements. */
export const commonPlugins = [
  anchorPlugin,
  sizePlugin,
  draggablePlugin,
  textAlignPlugin,
  droppablePlugin,
  areaPlugin,
  areaContentPlugin,
  flexPlugin,
  gridPlugin,
  widthPlugin,
  heightPlugin,
  flexChildPlugin,
  overflowPlugin,
  paddingPlugin,
  marginPlugin,
  blockPlugin,
  boxShadowPlugin,
  borderPlugin,
  outlinePlugin,
  interactivePlugin,
  fontPlugin,
  colorPlugin,
  backgroundColorPlugin,
  gradientPlugin,
  grayscalePlugin,
  tintPlugin,
  fadedPlugin,
  transitionPlugin,
  offsetPlugin,
  offsetChildrenPlugin,
  hiddenPlugin,
  noPointerEventsPlugin,
  textSelectablePlugin,
  invisibleBackdropPlugin,
  visuallyHiddenPlugin,
  relativePlugin,
  absolutePlugin,
  cursorPlugin,
  displayContentsPlugin,
  outsideClickPlugin,
  ignoredByOutsideClicksPlugin,
] as const;

/** Show something beside the element, which an input can't have. */
export const besidePlugins = [tooltipPlugin, floatingPlugin] as const;

/** Come last on all elements. */
export const pointerAndFocusPlugins = [
  hoverablePlugin,
  hoverableByDraggingPlugin,
  focusablePlugin,
] as const;

/** In the order of their names, which decides where classes of two plugins set the same. */
export const pluginStylesheets = [
  ...new Set(
    [
      ...buttonPlugins,
      ...clickablePlugins,
      ...inputPlugins,
      ...commonPlugins,
      ...besidePlugins,
      ...pointerAndFocusPlugins,
    ].flatMap(({ stylesheet }) => stylesheet ?? []),
  ),
].sort((one, other) => (one.id < other.id ? -1 : 1));
