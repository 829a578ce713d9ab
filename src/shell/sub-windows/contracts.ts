/** Names a sub-window to main and to its own page. */
export type SubWindowRef = { readonly kindId: string; readonly id: string };

/** The query that the address of a sub-window's page carries. */
export const getSubWindowSearchParams = ({ kindId, id }: SubWindowRef): string =>
  new URLSearchParams({ kind: kindId, id }).toString();

/** Nothing for the page of the application window. */
export const parseSubWindowSearchParams = (search: string): SubWindowRef | undefined => {
  const parameters = new URLSearchParams(search);
  const kindId = parameters.get("kind");
  const id = parameters.get("id");

  return kindId === null || id === null ? undefined : { kindId, id };
};
