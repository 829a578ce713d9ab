/*
 * Shows a release's status as a badge, with white text on a colour where the status has one.
 */
import { getBackgroundOfWhite } from "#core/utilities/texts/readable-colors.ts";
import { Badge } from "#ui/components/indicators/badge.tsx";

const colors: Readonly<Record<string, string>> = {
  deployed: "colorSuccess",
  failed: "colorError",
  uninstalling: "colorWarning",
  "pending-install": "colorInfo",
  "pending-upgrade": "colorInfo",
  "pending-rollback": "colorInfo",
};

/** Tells in words and colour how a release does. */
export const ReleaseStatus = ({ status }: { readonly status: string }) => {
  // Undefined for a status not listed above, such as superseded, and the badge then keeps its
  // default style.
  const color = colors[status];

  return (
    <Badge
      label={status}
      {...(color && {
        $style: { background: getBackgroundOfWhite(`var(--${color})`), color: "white" },
      })}
    />
  );
};
