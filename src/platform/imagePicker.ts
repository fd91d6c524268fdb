interface Choice {
  source: 'camera' | 'library'
  several?: boolean
  withVideos?: boolean
}

/** Lets the user take a picture or choose some; none come back when they change their mind. */
export function pickImages({ source, several = false, withVideos = false }: Choice): Promise<File[]> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = withVideos ? 'image/*,video/*' : 'image/*'
    input.multiple = several
    if (source === 'camera') input.capture = 'environment'
    const answered = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', answered, { once: true })
    input.addEventListener('cancel', answered, { once: true })
    // Safari forgets one that hangs nowhere before the user has chosen.
    input.hidden = true
    document.body.append(input)
    input.click()
  })
}

/** Only one; nothing comes back when they change their mind. */
export const pickImage = async (source: Choice['source']) => (await pickImages({ source }))[0]
