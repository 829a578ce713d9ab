import { kebabCase } from "es-toolkit";
import { Fragment } from "react";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";
import type { SingleOrMany } from "#core/utilities/values/types.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import type { ListColumn } from "./list-columns.ts";

/** What the words for states mean, whichever kind they are of. */
const colors: Readonly<Record<string, string>> = {
  running: "colorOk",
  active: "colorOk",
  available: "colorOk",
  bound: "colorOk",
  ready: "colorOk",
  accepted: "colorOk",
  programmed: "colorOk",
  deployed: "colorOk",
  healthy: "colorOk",
  synced: "colorOk",
  successful: "colorOk",
  pending: "colorWarning",
  waiting: "colorWarning",
  released: "colorWarning",
  uninstalling: "colorWarning",
  "scheduling-disabled": "colorWarning",
  "scheduling-gated": "colorWarning",
  paused: "colorWarning",
  stalled: "colorWarning",
  suspended: "colorWarning",
  missing: "colorWarning",
  "out-of-sync": "colorWarning",
  inconclusive: "colorWarning",
  updating: "colorInfo",
  scaling: "colorInfo",
  progressing: "colorInfo",
  reconciling: "colorInfo",
  evicted: "colorError",
  "not-ready": "colorError",
  "not-accepted": "colorError",
  "not-programmed": "colorError",
  unresolved: "colorError",
  "memory-pressure": "colorError",
  "disk-pressure": "colorError",
  "pid-pressure": "colorError",
  "network-unavailable": "colorError",
  failed: "colorError",
  failing: "colorError",
  degraded: "colorError",
  lost: "colorError",
  "oom-killed": "colorError",
  unavailable: "colorError",
  succeeded: "colorSuccess",
  complete: "colorSuccess",
  completed: "colorSuccess",
  terminating: "colorTerminated",
  terminated: "colorTerminated",
  stopped: "colorTerminated",
  "container-creating": "colorInfo",
  "pending-install": "colorInfo",
  "pending-upgrade": "colorInfo",
  "pending-rollback": "colorInfo",
};

/** Kubernetes has many words for what keeps containers from running, such as "CreateContainerConfigError". */
const troubles = /Error$|BackOff$|^(Err[A-Z]|Invalid|ExitCode:|Signal:)/;

const getColor = (status: string) => {
  // What goes for a container goes for one that prepares it, too.
  const word = status.replace(/^Init:/, "");

  return colors[kebabCase(word)] ?? (troubles.test(word) ? "colorError" : undefined);
};

/** The word for a state in the colour that it has everywhere. */
export const StatusText = ({ status }: { readonly status: string }) => {
  const color = getColor(status);

  return <span style={color ? { color: getReadableText(`var(--${color})`) } : {}}>{status}</span>;
};

/** Clusters leave the state as it was while something is being deleted. Pods tell more of it. */
const isTerminating = (item: unknown) =>
  item instanceof KubeObject && item.kind !== "Pod" && item.getDeletionStart() !== undefined;

/** The state of an object, which may take several words. */
export const getStatusColumn = <Item,>(
  getStatus: (item: Item) => SingleOrMany<string>,
  options: Partial<ListColumn<Item>> = {},
): ListColumn<Item> => {
  const getWords = (item: Item) =>
    isTerminating(item) ? ["Terminating"] : [getStatus(item)].flat();
  const getText = (item: Item) => getWords(item).join(", ");

  return {
    id: "status",
    header: "Status",
    size: 130,
    content: (item) =>
      getWords(item).map((word, index) => (
        <Fragment key={word}>
          {index > 0 && ", "}
          <StatusText status={word} />
        </Fragment>
      )),
    rawContent: getText,
    sortingCallback: getText,
    ...options,
  };
};
