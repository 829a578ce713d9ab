/*
 * Turns the stored choice of pods and containers into the list of logs to read. The choice lives
 * in one box that the caller passes in, and the selecting functions write only to it. The selected
 * pods, the containers on offer and the sources are computed from that box and the current pods,
 * so they follow each change without being kept in step by hand.
 */
import { computed, type IComputedValue, type IObservableValue, runInAction } from "mobx";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import { allSelectedOptionValue } from "#ui/components/select/options.ts";
import type { LogSource } from "./read-logs.ts";

/** Whose logs the user wants. One value stands for all pods, or for all containers. */
export type SelectedSources = {
  readonly selectedPodIds: readonly string[];
  readonly selectedContainers: readonly string[];
};

export const allSources: SelectedSources = {
  selectedPodIds: [allSelectedOptionValue],
  selectedContainers: [allSelectedOptionValue],
};

/**
 * The value for all wins, even if other values stand beside it.
 */
const isSelected = (selected: readonly string[], value: string) =>
  selected.includes(allSelectedOptionValue) || selected.includes(value);

export type LogSources = ReturnType<typeof createLogSources>;

export const createLogSources = (
  pods: IComputedValue<readonly Pod[]>,
  selected: IObservableValue<SelectedSources>,
) => {
  const select = (changed: Partial<SelectedSources>) =>
    runInAction(() => selected.set({ ...selected.get(), ...changed }));

  // An empty choice stays empty. With pods a and b, [] gives none, [a, c] gives a, and [c] gives
  // both.
  const selectedPods = computed(() => {
    const { selectedPodIds } = selected.get();
    const found = pods.get().filter((pod) => isSelected(selectedPodIds, pod.getId()));

    // Others may have taken the place of all that the user has chosen.
    return found.length === 0 && selectedPodIds.length > 0 ? pods.get() : found;
  });

  /** Which can be chosen from: those of one pod only, for others may not have them. */
  const containers = computed(() => {
    const [pod, ...others] = selectedPods.get();

    return pod && others.length === 0
      ? {
          containers: pod.getContainers().map(({ name }) => name),
          initContainers: pod.getInitContainers().map(({ name }) => name),
        }
      : { containers: [], initContainers: [] };
  });

  // Choosing 3 of 3 pods stores the value for all, so a pod that comes later is selected too.
  // Choosing 2 of 3 keeps the two ids.
  const orAll = (chosen: readonly string[], possible: number) =>
    chosen.length === possible ? [allSelectedOptionValue] : chosen;

  return {
    pods,
    selectedPods,
    containers,
    isPodSelected: (id: string) => selectedPods.get().some((pod) => pod.getId() === id),
    isContainerSelected: (name: string) => isSelected(selected.get().selectedContainers, name),

    // Containers go back to all, since a name chosen for one pod may not exist in another.
    selectPods: (ids: readonly string[]) =>
      select({
        selectedPodIds: orAll(ids, pods.get().length),
        selectedContainers: [allSelectedOptionValue],
      }),

    selectContainers: (names: readonly string[]) => {
      const { containers: own, initContainers } = containers.get();
      select({ selectedContainers: orAll(names, own.length + initContainers.length) });
    },

    sources: computed((): readonly LogSource[] =>
      selectedPods.get().flatMap((pod) =>
        pod
          .getAllContainers()
          .filter(({ name }) => isSelected(selected.get().selectedContainers, name))
          .map(({ name }) => ({ pod, containerName: name })),
      ),
    ),
  };
};
