import { kebabCase } from "es-toolkit";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";
import type { ListColumn } from "./list-columns.ts";

/** What the words for states mean, whichever kind they are of. */
const colors: Readonly<Record<string, string>> = {
  running: "colorOk",
  active: "colorOk",
  available: "colorOk",
  bound: "colorOk",
  ready: "colorOk",
  pending: "colorWarning",
  waiting: "colorWarning",
  "not-ready": "colorWarning",
  released: "colorWarning",
  "scheduling-disabled": "colorWarning",
  evicted: "colorError",
  failed: "colorError",
  lost: "colorError",
  "crash-loop-back-off": "colorError",
  "image-pull-back-off": "colorError",
  "err-image-pull": "colorError",
  "oom-killed": "colorError",
  error: "colorError",
  unavailable: "colorError",
  succeeded: "colorSuccess",
  complete: "colorSuccess",
  completed: "colorSuccess",
  terminating: "colorTerminated",
  terminated: "colorTerminated",
  "container-creating": "colorInfo",
};

/** The word for a state in the colour that it has everywhere. */
export const StatusText = ({ status }: { readonly status: string }) => {
  const color = colors[kebabCase(status)];

  return <span style={color ? { color: getReadableText(`var(--${color})`) } : {}}>{status}</span>;
};

export const getStatusColumn = <Item,>(
  getStatus: (item: Item) => string,
  options: Partial<ListColumn<Item>> = {},
): ListColumn<Item> => ({
  id: "status",
  header: "Status",
  size: 130,
  content: (item) => <StatusText status={getStatus(item)} />,
  rawContent: getStatus,
  sortingCallback: getStatus,
  ...options,
});
