/** A page's address begins with this to have it shown in a frame. */
export const framed = '/framed';

/** A page in a frame of its own, which enlarges it just as the browser's zoom would: see setZoomFactor. */
export const framePage = (page: string, title: string) => `<!doctype html>
<title>${title}</title>
<style>
  body { margin: 0; overflow: hidden; }
  iframe {
    display: block;
    width: calc(100vw / var(--zoom, 1));
    height: calc(100vh / var(--zoom, 1));
    border: 0;
    zoom: var(--zoom, 1);
  }
</style>
<iframe src="${page}" autofocus></iframe>`;
