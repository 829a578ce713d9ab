import { createContext, use, useEffect, useRef } from "react";

/** Turns away from the dialog around, as by Escape. */
export const DialogClosingContext = createContext<(() => void) | undefined>(undefined);

type OpenDialog = { readonly clusterId: string; readonly close: () => void };

const openDialogs = new Set<OpenDialog>();

/** Tells that the dialog around is about a cluster. */
export const useClusterOfDialog = (clusterId: string | undefined): void => {
  const close = use(DialogClosingContext);
  const latestClose = useRef(close);
  latestClose.current = close;

  useEffect(() => {
    if (clusterId === undefined) {
      return undefined;
    }

    const dialog = { clusterId, close: () => latestClose.current?.() };
    openDialogs.add(dialog);

    return () => {
      openDialogs.delete(dialog);
    };
  }, [clusterId]);
};

/** Turns away from all that this window asks about a cluster. */
export const closeDialogsOfCluster = (clusterId: string): void => {
  for (const dialog of [...openDialogs]) {
    if (dialog.clusterId === clusterId) {
      dialog.close();
    }
  }
};
