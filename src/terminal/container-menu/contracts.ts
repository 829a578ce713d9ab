import { computed } from "mobx";
import type { KubeObjectMenuItem } from "#resources/object-menu/contracts.ts";

type Container = { readonly name: string };

/**
 * An item for what is done with one container of a pod. Where there are several, the user chooses: one of
 * them, or all of them together if that makes sense.
 */
export const getContainerMenuItems = ({
  containers,
  onContainer,
  onAll,
  ...item
}: Pick<KubeObjectMenuItem, "id" | "labelText" | "Icon" | "orderNumber"> & {
  readonly containers: readonly Container[];
  readonly onContainer: (name: string) => unknown;
  readonly onAll?: () => unknown;
}): readonly KubeObjectMenuItem[] => {
  const [first, ...others] = containers;

  if (!first) {
    return [{ ...item, kind: "action", isEnabled: computed(() => false) }];
  }

  if (others.length === 0) {
    return [{ ...item, kind: "action", onClick: () => onContainer(first.name) }];
  }

  const choices = containers.map(({ name }, index) => ({
    id: `${item.id}-of-${name}`,
    labelText: name,
    orderNumber: index,
    onClick: () => onContainer(name),
  }));
  const all = { id: `${item.id}-of-all`, labelText: "All Containers", orderNumber: -1 };

  return [
    { ...item, kind: "action" },
    ...[...(onAll ? [{ ...all, onClick: onAll }] : []), ...choices].map(
      (choice): KubeObjectMenuItem => ({
        ...choice,
        kind: "action",
        Icon: item.Icon,
        parentId: item.id,
      }),
    ),
  ];
};
