/*
 * Makes a details section for objects that hold a pod template. The template is wrapped in a `Pod`
 * that exists only in memory, so that labels, containers and volumes go through the same methods
 * and components as those of a real pod. The caller supplies just the function that finds the
 * template in its object.
 */
import type { PodTemplateSpec } from "kubernetes-types/core/v1.d.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { toLink } from "#resources/details/page/values.tsx";
import { DrawerItem, DrawerItemLabels } from "#ui/components/drawer/rows.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";
import { PodContainer } from "./pod-container.tsx";
import { VolumesOfPod } from "./volumes.tsx";

/** The section that tells how the pods of an object will be. */
export const getTemplateSection = <SomeObject extends KubeObject>(
  getTemplate: (object: SomeObject) => PodTemplateSpec,
) => ({
  title: "Pod Template",
  orderNumber: 30,
  Component: ({ object, ...tab }: DetailsProps<SomeObject>) => {
    const { metadata, spec } = getTemplate(object);
    const namespace = object.getNs();
    // The namespace comes after the spread and so wins over one in the template; references to
    // config maps and secrets are looked up there. The empty name makes `PodContainerPort` show
    // plain text, and without a status `PodContainer` omits what depends on one.
    const pod = new Pod({ metadata: { ...metadata, name: "", namespace }, spec });
    const serviceAccount = pod.getServiceAccountName();

    return (
      <>
        <DrawerItemLabels name="Labels" labels={pod.getLabels()} />
        {serviceAccount && (
          <DrawerItem name="Service Account">
            {toLink("v1", "ServiceAccount", serviceAccount, tab, namespace)}
          </DrawerItem>
        )}
        <InParts items={pod.getAllContainers()}>
          {(container) => (
            <PodContainer key={container.name} pod={pod} container={container} {...tab} />
          )}
        </InParts>
        <VolumesOfPod object={pod} {...tab} />
      </>
    );
  },
});
