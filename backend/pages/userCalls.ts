/** For pages that keep something for their user: `signedIn()` tells who that is, `askAsUser()` what a route has for them. */
export const userCalls = `<script>
  const signedIn = () =>
    new Promise((resolve) => zuf.api.platform.nativeActions('loginJson', '', '', resolve)).then(JSON.parse)

  async function askAsUser(path, fields) {
    const headers = { authorization: 'Bearer ' + (await signedIn()).access_token }
    const reply = await (await fetch(path, { method: 'POST', headers, body: JSON.stringify(fields) })).json()
    if (reply.code !== 200) throw new Error(reply.message)
    return reply.data
  }
</script>`
