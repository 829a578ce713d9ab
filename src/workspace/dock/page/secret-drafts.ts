import type { DockTabProps } from "../contracts.ts";

// The browser has session storage in its memory alone. So a secret outlives the page, and is on no disk.

const getKey = ({ dockId, tabId }: DockTabProps, name = "") =>
  `draft ${JSON.stringify([dockId, tabId])} ${name}`;

export const readSecretDraft = (tab: DockTabProps, name: string): string | undefined =>
  sessionStorage.getItem(getKey(tab, name)) ?? undefined;

export const keepSecretDraft = (
  tab: DockTabProps,
  name: string,
  text: string | undefined,
): void => {
  const key = getKey(tab, name);
  sessionStorage.removeItem(key);

  try {
    if (text !== undefined) {
      sessionStorage.setItem(key, text);
    }
  } catch {
    // The storage is full. The page itself still has the text.
  }
};

export const forgetSecretDrafts = (tab: DockTabProps): void => {
  for (const key of Object.keys(sessionStorage)) {
    if (key.startsWith(getKey(tab))) {
      sessionStorage.removeItem(key);
    }
  }
};
