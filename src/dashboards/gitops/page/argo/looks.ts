/*
 * Maps states of health and sync to an icon, a colour and a rank. A state without an entry gets
 * the look of "Unknown". Where an object has both states, the lower rank wins: "Healthy" with
 * "OutOfSync" looks out of sync, as 2 is below 7.
 */
import {
  AutoRenewIcon,
  CheckIcon,
  ErrorOutlineIcon,
  HelpOutlineIcon,
  PauseCircleIcon,
  WarningIcon,
} from "#ui/components/icons/named-icons.tsx";
import type { ColorName } from "#ui/elements/colors.ts";

type Look = {
  readonly Icon: typeof CheckIcon;
  readonly color: ColorName;
  /** The worst comes first. */
  readonly rank: number;
};

const unknown: Look = { Icon: HelpOutlineIcon, color: "grey25", rank: 3 };

/**
 * "Synced" has no entry and would rank 3, worse than "Healthy", which is why getLookOf minds the
 * sync state just for "OutOfSync".
 */
const looks: Readonly<Record<string, Look>> = {
  Degraded: { Icon: ErrorOutlineIcon, color: "critical", rank: 0 },
  Missing: { Icon: WarningIcon, color: "warning", rank: 1 },
  OutOfSync: { Icon: WarningIcon, color: "warning", rank: 2 },
  Unknown: unknown,
  Paused: { Icon: PauseCircleIcon, color: "warning", rank: 4 },
  Suspended: { Icon: PauseCircleIcon, color: "warning", rank: 5 },
  Progressing: { Icon: AutoRenewIcon, color: "primary", rank: 6 },
  Healthy: { Icon: CheckIcon, color: "success", rank: 7 },
};

/** How a state of health or sync is shown: "Degraded" in red. */
export const getLook = (state: string): Look => looks[state] ?? unknown;

/** The look of the worse of the two. */
export const getLookOf = (sync: string, health: string): Look =>
  [getLook(health), ...(sync === "OutOfSync" ? [getLook(sync)] : [])].toSorted(
    (one, other) => one.rank - other.rank,
  )[0] as Look;
