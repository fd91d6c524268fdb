/** A video's first picture, and how long it lasts where its file says so. Fails when it can't be played. */
export async function lookIntoVideo(file: Blob): Promise<{ picture: Blob; seconds: number }> {
  const video = document.createElement('video')
  video.muted = true
  video.preload = 'auto'
  video.src = URL.createObjectURL(file)
  try {
    await new Promise((resolve, reject) => {
      video.onloadeddata = resolve
      video.onerror = () => reject(new Error('视频加载失败'))
    })
    const picture = await frameOf(video)
    if (!picture) throw new Error('视频加载失败')
    return { picture, seconds: Number.isFinite(video.duration) ? video.duration : 0 }
  } finally {
    URL.revokeObjectURL(video.src)
  }
}

/** Tells what a video shows at each moment, at most so many pixels wide. */
export function pixelsOf(video: HTMLVideoElement, widest: number): () => ImageData {
  // Always the same one: Safari lets go of them late, and has room for few.
  const pen = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!
  return () => {
    const width = Math.min(video.videoWidth, widest)
    const height = Math.round((video.videoHeight / video.videoWidth) * width)
    Object.assign(pen.canvas, { width, height })
    pen.drawImage(video, 0, 0, width, height)
    return pen.getImageData(0, 0, width, height)
  }
}

/** What the video shows at this moment; nothing when it shows nothing. */
export function frameOf(video: HTMLVideoElement, quality?: number): Promise<Blob | null> {
  const { videoWidth: width, videoHeight: height } = video
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  canvas.getContext('2d')?.drawImage(video, 0, 0)
  return new Promise(resolve => canvas.toBlob(resolve, 'image/jpeg', quality))
}
