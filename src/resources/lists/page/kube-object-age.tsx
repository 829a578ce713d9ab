import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { formatDuration } from "#core/utilities/texts/durations.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";

/** How long ago an object was created. All that are in sight follow one clock. */
export const KubeObjectAge = observer(({ object }: { readonly object: KubeObject }) => {
  const now = useInject(computedIntervalInjectionToken, 1_000).get();

  return formatDuration(Math.max(0, now - object.getCreationTimestamp()));
});
