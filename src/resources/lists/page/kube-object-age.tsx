import type { KubeObject } from "#kube/api/kube-object.ts";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";

/** How long ago an object was created. */
export const KubeObjectAge = ({ object }: { readonly object: KubeObject }) => (
  <ReactiveDuration timestamp={object.getCreationTimestamp()} />
);
