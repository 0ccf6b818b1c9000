/** Stands where a page is not built yet, and leads on to what is. */
export function LandingStandIn() {
  return (
    <main>
      <h1>Kordyx</h1>
      <a href="/?auth=clerk">Увійти</a> <a href="/?auth=clerk&mode=register">Створити акаунт</a>
    </main>
  )
}
export default LandingStandIn
