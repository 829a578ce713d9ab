import type { Plugin } from "./plugin.ts";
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
import { enabledPlugin } from "./plugins/enabled.ts";
import { flexPlugin } from "./plugins/flex.ts";
import { flexChildPlugin } from "./plugins/flex-child.ts";
import { fontPlugin } from "./plugins/font.ts";
import { gridPlugin } from "./plugins/grid.ts";
import { interactivePlugin } from "./plugins/interactive.ts";
import { outlinePlugin } from "./plugins/outline.ts";
import { ignoredByOutsideClicksPlugin, outsideClickPlugin } from "./plugins/outside-click.ts";
import { overflowPlugin } from "./plugins/overflow.ts";
import { cursorPlugin, noPointerEventsPlugin } from "./plugins/pointer.ts";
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
import {
  blockPlugin,
  displayContentsPlugin,
  hiddenPlugin,
  invisibleBackdropPlugin,
  visuallyHiddenPlugin,
} from "./plugins/visibility.ts";

/** The place of a plugin that is yet to be written. Its props do nothing. */
const getSlot = <Name extends `$${string}`>(
  ...props: readonly Name[]
): Plugin<{ readonly [Prop in Name]?: unknown }> => ({ props });

const dropDownMenuPlugin = getSlot("$dropDownMenu");
const popoverPlugin = getSlot("$popover");
const anchorPlugin = getSlot("$anchor", "$anchoredAt");
const draggablePlugin = getSlot("$draggable");
const droppablePlugin = getSlot("$droppable");
const tooltipPlugin = getSlot("$tooltip");
const floatingPlugin = getSlot("$floating");
const hoverablePlugin = getSlot("$hoverable");
const hoverableByDraggingPlugin = getSlot("$hoverableByDragging");
const focusablePlugin = getSlot("$focusable");

// A plugin that sets props of another one stands before it. Of the wrappers that plugins put around an
// element, the last is outermost.

/** For elements that can be clicked. They stand before all others. */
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

/** For elements that take input. */
export const inputPlugins = [enabledPlugin] as const;

/** For all elements. */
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
