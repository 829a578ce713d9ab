/** Offers content to the user as a download: `saveFileDialog("pod.yaml", text, "text/yaml")` */
export const saveFileDialog = (
  fileName: string,
  content: BlobPart | readonly BlobPart[],
  type: string,
): void => {
  const parts = Array.isArray(content) ? content : [content];
  const address = URL.createObjectURL(new Blob(parts, { type }));
  const link = document.createElement("a");

  link.hidden = true;
  link.href = address;
  link.download = fileName;

  document.body.append(link);
  link.click();
  link.remove();
  URL.revokeObjectURL(address);
};
