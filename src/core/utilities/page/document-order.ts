/** Whether an element stands in the document before another one, or around it. */
export const isBefore = (one: Node, other: Node): boolean =>
  Boolean(one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING);

/** The order of elements in the document: `elements.sort(inDocumentOrder)` */
export const inDocumentOrder = (one: Node, other: Node): number => (isBefore(one, other) ? -1 : 1);
