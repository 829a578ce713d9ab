/*
 * Tells an element of presses outside it, and lets other elements be left out of that. Each plugin
 * has a wrapper that contributes handlers to the element; for the first they come from a hook,
 * which needs a component to run in.
 */
import { noop } from "#core/utilities/values/defined.ts";
import { getPlugin, getWrapper, type WrapperProps } from "../plugin.ts";
import { ignorePress, useOnOutsideClick } from "../use-on-outside-click.ts";

type OnOutsideClick = (event: PointerEvent) => void;

const OnOutsideClickWrapperComponent = ({
  callback,
  contributeProps,
  children,
}: WrapperProps & { readonly callback: OnOutsideClick }) => {
  contributeProps(useOnOutsideClick(callback));

  return children;
};

export const outsideClickPlugin = getPlugin({
  props: ["$onOutsideClick"],
  // Keeps the wrapper, and with it the element, for `$onOutsideClick={isOpen && close}`.
  takesFalsy: true,
  // `false` turns into `noop`, so the hook is given a function in either case.
  getChanges: ({ $onOutsideClick }: { readonly $onOutsideClick: OnOutsideClick | false }) => ({
    wrapper: getWrapper(OnOutsideClickWrapperComponent, { callback: $onOutsideClick || noop }),
  }),
});

const IgnoredByOutsideClicksWrapperComponent = ({ contributeProps, children }: WrapperProps) => {
  // Capturing sees the press on its way down, before a handler inside could stop it from bubbling.
  contributeProps({ onPointerDownCapture: ignorePress });

  return children;
};

/** A press on the element counts as outside of none. */
export const ignoredByOutsideClicksPlugin = getPlugin({
  props: ["$ignoredByOutsideClicks"],
  getChanges: (_: { readonly $ignoredByOutsideClicks: true }) => ({
    wrapper: getWrapper(IgnoredByOutsideClicksWrapperComponent, {}),
  }),
});
