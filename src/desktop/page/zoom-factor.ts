/** How much the user has enlarged this page. Whenever it changes, the page is resized. */
export const readZoomFactor = (): number => Math.round((100 * outerWidth) / innerWidth) / 100;
