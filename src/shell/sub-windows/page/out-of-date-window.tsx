/*
 * Declares a kind of sub-window that shows nothing but a notice. It opens in place of a kept
 * window that could not be opened again, and it is itself declared without reopening.
 */
import {
  getSubWindowKind,
  type SubWindowContentProps,
} from "#shell/sub-windows/kinds/contracts.ts";
import { getSubWindowKindInjectableBunch } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { SubWindowNotice } from "#ui/components/indicators/sub-window-notice.tsx";

type Params = { readonly title: string };

const OutOfDateWindow = ({ params: { title } }: SubWindowContentProps<Params>) => (
  <SubWindowNotice
    reason={`"${title}" could not be opened as it was.`}
    detail="What was kept of this window is not understood any more."
  />
);

export const outOfDateWindowKind = getSubWindowKind<Params>()("out-of-date-window");

/** Stands for a window that can't be opened again. */
export const outOfDateWindowInjectableBunch = getSubWindowKindInjectableBunch({
  kind: outOfDateWindowKind,
  Component: OutOfDateWindow,
  configuration: {
    // The lost window's title serves twice: for "Pods" the notice window is called "Pods", and its
    // text quotes the same word.
    title: ({ title }) => title,
    defaultWidth: 600,
    defaultHeight: 300,
    minWidth: 300,
    minHeight: 200,
  },
  reopening: false,
});
