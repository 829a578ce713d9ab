export {
  getDraggableContext,
  itemBeingDraggedInjectionToken,
} from "#ui/elements/drag/dragged-items.ts";
export * from "#ui/elements/elements.ts";
export { elementComponentFeature } from "#ui/elements/feature.ts";
export {
  contextForFocusableItem,
  getFocusableContext,
  getKeyboardNavigableFocusableContext,
  useFocusableItem,
} from "#ui/elements/focus/focusable-contexts.ts";
export {
  doFocusForInjectionToken,
  itemBeingFocusedInjectionToken,
} from "#ui/elements/focus/focused-items.ts";
export {
  getHoverableContext,
  itemBeingHoveredInjectionToken,
} from "#ui/elements/hover/hovered-items.ts";
export { useLocalHoverable } from "#ui/elements/hover/use-local-hoverable.ts";
export { isDisabled } from "#ui/elements/is-disabled.ts";
export { hoverableByDraggingPlugin, hoverablePlugin } from "#ui/elements/plugins/hoverable.tsx";
export {
  contextForClosingPopover,
  useClosePopover,
  usePopoverIsOpen,
} from "#ui/elements/plugins/popover.tsx";
export { getTooltipProps, suppressTooltip } from "#ui/elements/plugins/tooltip.tsx";
export { sizeUnitInPixels, tShirtSizeInPixels } from "#ui/elements/scale.ts";
export { StyledTooltipContainer } from "#ui/elements/styled-tooltip-container.tsx";
export { useOnOutsideClick } from "#ui/elements/use-on-outside-click.ts";
