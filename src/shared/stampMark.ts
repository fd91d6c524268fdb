/** With this begin the names of photos that bear their place, and the ids under which they go up. */
export const stampMark = 'watermark_'
